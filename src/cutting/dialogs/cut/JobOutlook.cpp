#include "cutting/dialogs/cut/JobOutlook.h"

#include <map>
#include <unordered_map>
#include <unordered_set>

#include "cutting/dialogs/CutQuestions.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/PageUnits.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kSize{31262}, kOnePiece{31263}, kPieces{31264}, kOneOpenLine{31265}, kOpenLines{31266},
    kMirrored{31267}, kNotMirrored{31268}, kJobsInTurn{31269}, kNotCut{31270}, kCopies{31271}, kCutOpen{31272},
    kAlongMiddle{31273}, kLettersAsOne{31274}, kNoHiddenEdges{31275}, kCutOnce{31276}, kStonesLeftOut{31278},
    kOneHole{31279}, kHoles{31280}, kLooseInHoles{31281}, kDrawnLines{31282};
}  // namespace Text

namespace {

struct Parts {
  std::size_t pieces = 0, holes = 0, middles = 0, openLines = 0;
  bool hasDrawn = false;
};

// Of one sheet: a piece lies in no other outline, a hole in a piece, and a loose middle in a hole.
void CountClosed(const std::vector<const CZR_VyrnPath*>& outlines, Parts& parts) {
  std::vector<CZR_DoubleRect> boxes;
  std::vector<std::vector<Point>> polygons;
  for (const CZR_VyrnPath* const path : outlines) {
    boxes.push_back(path->GetCurveBounds());
    polygons.push_back(path->Flatten({.step = 5}));
  }
  const BoxTree tree(boxes);
  for (std::size_t i = 0; i < outlines.size(); ++i) {
    const auto isAround = [&](std::size_t k) {  // edges in common say nothing
      const auto isInside = [&](Point at) { return ZR_PolygonContains(polygons[k], at); };
      return boxes[k] != boxes[i] && boxes[k].Contains(boxes[i]) &&
             2 * std::ranges::count_if(polygons[i], isInside) > std::ssize(polygons[i]);
    };
    const auto depth = std::ranges::count_if(tree.FindOverlapping(boxes[i]), isAround);
    ++(depth == 0 ? parts.pieces : depth % 2 == 1 ? parts.holes : parts.middles);
  }
}

// Whoever has drawn them. A dashed line is one.
Parts CountParts(const CZR_VyrnCutJobList& jobs) {
  std::unordered_map<std::int64_t, const CZR_VyrnCutJob*> jobOf;  // by places in the page's order
  for (const CZR_VyrnCutJob& job : jobs.GetJobs()) {
    for (const CZR_VyrnObject* const object : job.objects) jobOf.emplace(object->GetTreeOrder(), &job);
  }
  Parts parts;
  std::map<const CZR_VyrnCutJob*, std::vector<const CZR_VyrnPath*>> outlines;
  for (const CZR_VyrnObject* const object : jobs.GetShapes()) {
    const auto found = jobOf.find(object->GetTreeOrder());
    const CZR_VyrnCutJob& job = found == jobOf.end() ? jobs.GetJobs()[0] : *found->second;
    if (job.GetToolFor(*object).Draws()) {
      parts.hasDrawn = true;
      continue;
    }
    std::vector<CutPath> paths;
    object->Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
    std::size_t openLines = 0;
    for (const CutPath& each : paths) {
      if (each.path->pierce) continue;
      each.path->IsClosed() ? outlines[&job].push_back(each.path) : void(++openLines);
    }
    parts.openLines += object->GetKind() == ObjectKind::Dash ? std::min<std::size_t>(openLines, 1) : openLines;
  }
  for (const auto& [job, its] : outlines) CountClosed(its, parts);
  return parts;
}

CZR_String Count(std::size_t count, TextId one, TextId many) {
  return count == 1 ? CZR_String(one) : ZR_FormatText(CZR_String(many), count);
}

CZR_String Join(const std::vector<CZR_String>& words) {
  CZR_String line;
  for (const CZR_String& each : words) line += (line.empty() ? "" : "  ·  ") + each;
  return line;
}

}  // namespace

JobOutlook ZR_FindOutlook(const CutSession& session) {
  JobOutlook outlook{.leftOut = session.jobs.FindNotCut(session.cutter),
                     .open = session.jobs.FindCutOpen(session.cutter)};
  std::unordered_set<const CZR_VyrnObject*> seen;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    std::ranges::copy_if(job.objects, std::back_inserter(outlook.cut),
                         [&seen](const CZR_VyrnObject* object) { return seen.insert(object).second; });
  }
  if (!session.cutter.GetBrand().IsLaser()) outlook.wide = ZR_FindWideLines(session);
  return outlook;
}

CZR_String ZR_SayOutlook(const CutSession& session, const JobOutlook& outlook) {
  const CZR_VyrnCutJobList& jobs = session.jobs;
  if (outlook.cut.empty()) return {};
  const auto [unit, perInch] = ZR_GetUnitInfo(ZR_GetDisplayUnit(session.workspace));
  const double factor = perInch / kUnitsPerInch;
  const Parts parts = CountParts(jobs);
  const CopyGrid& copies = jobs.copies;
  std::vector<CZR_String> words{ZR_FormatText(CZR_String(Text::kSize), jobs.GetBounds().Width() * factor,
                                              jobs.GetBounds().Height() * factor, unit)};
  if (parts.pieces) words.push_back(Count(parts.pieces, Text::kOnePiece, Text::kPieces));
  if (parts.holes) words.push_back(Count(parts.holes, Text::kOneHole, Text::kHoles));
  if (parts.middles) words.push_back(ZR_FormatText(CZR_String(Text::kLooseInHoles), parts.middles));
  if (parts.openLines) words.push_back(Count(parts.openLines, Text::kOneOpenLine, Text::kOpenLines));
  if (parts.hasDrawn) words.emplace_back(Text::kDrawnLines);
  words.emplace_back(jobs.plan.mirror.x || jobs.plan.mirror.y ? Text::kMirrored : Text::kNotMirrored);
  if (const std::size_t stops = jobs.CountJobStops(); stops > 1)
    words.push_back(ZR_FormatText(CZR_String(Text::kJobsInTurn), stops));
  if (!outlook.leftOut.empty()) words.push_back(ZR_FormatText(CZR_String(Text::kNotCut), outlook.leftOut.size()));
  if (copies.isOn) words.push_back(ZR_FormatText(CZR_String(Text::kCopies), copies.GetColumns() * copies.GetRows()));

  std::vector<CZR_String> changes;
  if (!outlook.open.empty()) changes.emplace_back(Text::kCutOpen);
  if (!outlook.wide.empty()) changes.emplace_back(Text::kAlongMiddle);
  if (jobs.JoinsLetters()) changes.emplace_back(Text::kLettersAsOne);
  if (jobs.LeavesOutHidden()) changes.emplace_back(Text::kNoHiddenEdges);
  if (jobs.CutsLinesOnce()) changes.emplace_back(Text::kCutOnce);
  if (const std::size_t stones = jobs.CountStonesLeftOut())
    changes.push_back(ZR_FormatText(CZR_String(Text::kStonesLeftOut), stones));
  return Join(words) + (changes.empty() ? "" : "\n" + Join(changes));
}
