#include "cutting/dialogs/CutDoubts.h"

#include <unordered_set>

#include "core/text/SharedTexts.h"
#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/JobFit.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "output/CutResult.h"
#include "text/dialogs/LackingLetters.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kTileTooLarge{31200}, kCutWithoutMarks{31226}, kPrintAndCut{31227}, kLargerThanMat{31239},
    kPresetsNotHere{31242}, kStitches{31250}, kTooWide{31260}, kFeedLengthwise{31261};
}

namespace {

constexpr Code kPrintAndCut = "mP2c"_code, kFeedLengthwise = "mMoL"_code;

using Found = CutQuestion::Found;

// The page was printed with marks. If that print is in the cutter, only its marks tell where it lies.
std::optional<Found> FindUnusedMarks(const CutSession& session, CutWay) {
  const SheetPtr sheet = ZR_GetLastPrint(session.document);
  if (!sheet || !ZR_CanPrintAndCut(session.cutter)) return std::nullopt;
  const auto [left, top, right, bottom] = sheet->artwork;
  return Found{.about = ZR_FormatText("%.2f %.2f %.2f %.2f", left, top, right, bottom),
               .mending = kPrintAndCut,
               .command = Text::kPrintAndCut};
}

std::optional<Found> FindTooWide(const CutSession& session) {
  const std::optional<TooWide> wide = ZR_FindTooWide(session);
  if (!wide) return std::nullopt;
  const Unit unit = ZR_GetDisplayUnit(session.document);
  Found found{.what = ZR_FormatText(CZR_String(Text::kTooWide), ZR_SayLength(wide->reach, unit),
                                    ZR_SayLength(wide->widest, unit)),
              .about = ZR_FormatText("%.2f", wide->reach)};
  if (wide->fitsTurned) {
    found.mending = kFeedLengthwise;
    found.command = Text::kFeedLengthwise;
  }
  return found;
}

std::optional<Found> FindLargerThanMat(const CutSession& session) {
  const std::optional<TooLarge> large = ZR_FindTooLarge(session);
  if (!large) return std::nullopt;
  const auto [size, most] = *large;
  const Unit unit = ZR_GetDisplayUnit(session.document);
  return Found{.what = ZR_FormatText(CZR_String(Text::kLargerThanMat), ZR_SaySize(most.x, most.y, unit)),
               .about = ZR_FormatText("%.2f %.2f", size.x, size.y)};
}

std::optional<Found> FindLargeTile(const CutSession& session) {
  const CZR_VyrnTilingData& tiling = session.document.GetCurrentPage()->tiling;
  const std::optional<std::size_t> tile = session.jobs.FindTileOutOfReach(tiling);
  if (!tile) return std::nullopt;
  const CZR_Rect& area = tiling.tiles[*tile].area;
  return Found{.what = ZR_FormatText(CZR_String(Text::kTileTooLarge), *tile + 1),
               .about = ZR_FormatText("%d %d %d %d", area.left, area.top, area.right, area.bottom)};
}

// The objects that reach out of the cutter's area. Jobs for a print are not cropped there until they have tiles.
CutObjects FindTilesCutOpen(const CutSession& session) {
  constexpr double kRounding = 0.1;
  const DocumentMat& mat = session.document.GetMat();
  const CZR_DoubleRect reach = ZR_ScaledBox(ZR_GetOrientedUsableArea(mat), kUnitsPerInch);
  CutObjects objects = session.jobs.FindWanted(session.cutter);
  std::erase_if(objects, [&](const CZR_VyrnObject* object) {
    const CZR_DoubleRect box = object->GetBounds();
    return !reach.Overlaps(box) || ZR_Inset(reach, -kRounding).Contains(box);
  });
  return objects;
}

// The mat, the cutter or a tile is too small: the user needs to know one reason.
std::optional<Found> FindUnfitting(const CutSession& session, CutWay way) {
  if (std::optional<Found> found = FindTooWide(session)) return found;
  if (std::optional<Found> found = FindLargerThanMat(session)) return found;
  CutObjects open = session.jobs.FindCutOpen(session.cutter);
  if (way == CutWay::Printed) {
    if (open.empty()) open = FindTilesCutOpen(session);
  } else if (std::optional<Found> found = FindLargeTile(session)) {
    return found;
  }
  if (open.empty()) return std::nullopt;
  return Found{.what = CZR_String(Text::kOpenAtEdge), .about = ZR_NameObjects(open)};
}

// Texts are taken from the page: letters that are cut as one piece are no text any more in the jobs.
CutObjects FindTextsCut(const CutSession& session) {
  std::unordered_set<std::int64_t> places;
  for (const CZR_VyrnObject* const object : session.jobs.FindWanted(session.cutter))
    places.insert(object->GetTreeOrder());
  CutObjects texts;
  session.document.GetCurrentPage()->GetRoot().Walk([&](CZR_VyrnObject& object) {
    if (!object.IsText()) return true;
    bool isCut = false;
    object.Walk([&](const CZR_VyrnObject& each) { isCut = isCut || places.contains(each.GetTreeOrder()); });
    if (isCut) texts.push_back(&object);
    return false;
  });
  return texts;
}

std::optional<Found> FindLackingLetters(const CutSession& session, CutWay) {
  const CZR_String letters = ZR_ListLackingLetters(FindTextsCut(session));
  return letters.empty() ? std::nullopt : std::optional(Found{.what = letters, .about = letters});
}

// True: the path is satin or a filling of an embroidery, an open line that turns back on itself many times. A closed
// line is the edge of a piece, however fine its zigzags are.
bool IsStitched(const CZR_VyrnPath& path) {
  if (path.IsClosed()) return false;
  constexpr double kClose = kUnitsPerInch / 25.4;  // 1 mm
  constexpr int kMany = 20;
  int turns = 0;
  std::optional<Point> before, last;  // the last two nodes that lie apart
  for (const CZR_VyrnPathPoint* const point : path.GetPoints()) {
    const Point at = point->position;
    if (!point->IsAnchor() || (last && ZR_IsNear(*last, at, kClose))) continue;
    turns += before && ZR_DistanceToSegment(*before, *last, at) < kClose;
    before = std::exchange(last, at);
  }
  return turns >= kMany;
}

std::optional<Found> FindStitches(const CutSession& session, CutWay) {
  CutObjects stitches;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    std::ranges::copy_if(job.objects, std::back_inserter(stitches), [&job](const CZR_VyrnObject* line) {
      const auto isStitched = [](const auto& path) { return IsStitched(*path); };
      return line->GetOwn(Attributes::FillType) == FillType::None && !job.GetToolFor(*line).Draws() &&
             std::ranges::any_of(line->GetPathList().GetPaths(), isStitched);
    });
  }
  return stitches.empty() ? std::nullopt : std::optional(Found{.about = ZR_NameObjects(stitches)});
}

std::optional<Found> FindPresetsNotHere(const CutSession& session, CutWay) {
  const CZR_String names = session.jobs.NamePresetsNotHere(session.cutter);
  return names.empty() ? std::nullopt : std::optional(Found{.what = names, .about = names});
}

constexpr CutQuestion kQuestions[] = {
    {"marks", Text::kCutWithoutMarks, FindUnusedMarks, CutWay::Plain | CutWay::Laser},
    {"fit", Text::kBeyondReach, FindUnfitting, CutWay::All},
    {"lacking", Text::kLackingLetters, FindLackingLetters, CutWay::All},
    {"stitches", Text::kStitches, FindStitches, CutWay::Blade},
    {"presets", Text::kPresetsNotHere, FindPresetsNotHere, CutWay::Blade},
};

}  // namespace

std::span<const CutQuestion> ZR_ListCutQuestions() { return kQuestions; }

std::vector<Doubt> ZR_FindDoubts(const CutSession& session, bool isPrinted) {
  const CutWay way = session.cutter.GetBrand().IsLaser() ? CutWay::Laser : isPrinted ? CutWay::Printed : CutWay::Plain;
  std::vector<Doubt> doubts;
  for (const CutQuestion& each : kQuestions) {
    std::optional<Found> found = HasAny(each.when, way) ? each.find(session, way) : std::nullopt;
    if (found)
      doubts.push_back(
          {each.name, ZR_FormatText(CZR_String(each.text), found->what), found->about, found->mending, found->command});
  }
  return doubts;
}
