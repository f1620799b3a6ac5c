#include "cutting/dialogs/cut/JobOutlook.h"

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
    kAlongMiddle{31273}, kLettersAsOne{31274}, kNoHiddenEdges{31275}, kCutOnce{31276}, kStonesLeftOut{31278};
}  // namespace Text

namespace {

struct Parts {
  std::size_t pieces = 0, openLines = 0;
};

// A piece is an outline that is no hole of its own shape.
Parts CountParts(const CutObjects& shapes) {
  Parts parts;
  for (const CZR_VyrnObject* const object : shapes) {
    std::vector<CutPath> paths;
    object->Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
    std::vector<CZR_DoubleRect> boxes;
    for (const CutPath& path : paths) {
      if (path.path->pierce) continue;
      path.path->IsClosed() ? boxes.push_back(path.path->GetNodeBounds()) : void(++parts.openLines);
    }
    const BoxTree tree(boxes);
    for (const CZR_DoubleRect& box : boxes) {
      const auto isAround = [&](std::size_t i) { return boxes[i] != box && boxes[i].Contains(box); };
      parts.pieces += boxes.size() == 1 || std::ranges::count_if(tree.FindOverlapping(box), isAround) % 2 == 0;
    }
  }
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
  const Parts parts = CountParts(jobs.GetShapes());
  const CopyGrid& copies = jobs.copies;
  std::vector<CZR_String> words{ZR_FormatText(CZR_String(Text::kSize), jobs.GetBounds().Width() * factor,
                                              jobs.GetBounds().Height() * factor, unit)};
  if (parts.pieces) words.push_back(Count(parts.pieces, Text::kOnePiece, Text::kPieces));
  if (parts.openLines) words.push_back(Count(parts.openLines, Text::kOneOpenLine, Text::kOpenLines));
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
