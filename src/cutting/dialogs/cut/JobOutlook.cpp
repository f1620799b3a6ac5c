#include "cutting/dialogs/cut/JobOutlook.h"

#include <cmath>
#include <map>
#include <set>
#include <unordered_map>
#include <unordered_set>

#include "cutting/dialogs/CutQuestions.h"
#include "cutting/dialogs/JobFit.h"
#include "cutting/dialogs/cut/VyrnControlCutPreview.h"
#include "document/VyrnPage.h"
#include "document/cut/Doubts.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "draw/VyrnGradient.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "output/CutResult.h"
#include "output/ThickLines.h"
#include "text/VyrnObjectGroupText.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kPieces{31262}, kHoles{31263}, kMiddles{31264}, kLines{31265}, kThickLines{31266}, kMirrored{31267},
    kNotMirrored{31268}, kJobsInTurn{31269}, kAcross{31270}, kCopiesOf{31271}, kCutOpen{31272}, kAlongMiddle{31273},
    kCutThrough{31274}, kByTool{31275}, kWithPreset{31276}, kInDashes{31277}, kStonesLeftOut{31278}, kDrawn{31279},
    kColorsInOne{31280}, kTooWide{31281}, kCopiesDoNotFit{31282}, kSetToDraw{31283}, kToolDraws{31284}, kLeftOut{31285},
    kTurnMat{31297}, kTooLarge{31251}, kCutFolds{31232}, kPerforateFolds{31233}, kStaysPrinted{31254},
    kJobForEachColor{31255}, kAllAsOneJob{31256}, kTurned{31240}, kShortSideFirst{31241}, kDoNotTurn{31243},
    kIntoFilm{31244}, kAsTheyLook{31298}, kOnlyMiddle{31299}, kFoldsStayPrinted{31257}, kOnlyPrintFolds{31258},
    kCutLines{31253}, kOnlyPrintLines{31259}, kPrintedOnce{31246}, kPartsApart{31247}, kPartsAsOne{31248},
    kCutHoles{31249}, kOnlyPrintHoles{31245}, kInTiles{31287}, kMiddlesFallOut{31288}, kNoRoomOnCurve{31289},
    kOnlyOutside{31234}, kCutInside{31235}, kLeavesGaps{31236};
constexpr TextId kTexts{31294}, kShapes{31295}, kObjects{31296};
}  // namespace Text

namespace {

TextId NameKind(const CZR_VyrnObject& thing) {
  if (thing.IsText()) return Text::kTexts;
  const auto isOpen = [](const CutPath& each) { return !each.path->IsClosed(); };
  const CZR_VyrnObject* const alone = &thing;
  return std::ranges::all_of(ZR_ListCutPaths({&alone, 1}), isOpen) ? Text::kLines : Text::kShapes;
}

// Objects as the user counts them: "8 texts", and not the 39 letters that these are cut as.
struct Things {
  CutObjects objects{};  // of the page
  CZR_String name{};     // with the number of things, as "8 texts"
};

class UsersThings {
 public:
  explicit UsersThings(CZR_VyrnPage& page) {
    page.GetRoot().Walk([this](CZR_VyrnObject& object) {
      if (!object.IsText()) {
        m_things.emplace(object.GetTreeOrder(), &object);
        return true;
      }
      object.Walk([&](const CZR_VyrnObject& letter) { m_things.emplace(letter.GetTreeOrder(), &object); });
      return false;
    });
  }

  // The page's objects that these objects of a job were made from. The name counts them in all copies.
  Things Of(const CutObjects& objects, std::size_t copies = 1) const {
    Things things;
    std::unordered_set<const CZR_VyrnObject*> met;
    std::optional<TextId> kind;
    for (const CZR_VyrnObject* const object : objects) {
      const auto found = m_things.find(object->GetTreeOrder());
      if (found == m_things.end() || !met.insert(found->second).second) continue;
      things.objects.push_back(found->second);
      const TextId kindHere = NameKind(*found->second);
      kind = !kind || kind == kindHere ? kindHere : Text::kObjects;
    }
    things.name = ZR_SayCount(things.objects.size() * copies, kind.value_or(Text::kObjects));
    return things;
  }

 private:
  std::unordered_map<std::int64_t, CZR_VyrnObject*> m_things;  // by places in the page's order
};

// Rounds a length for the line: nobody needs hundredths of a millimetre there.
double RoundForLine(double inches, Unit unit) {
  const double perInch = ZR_GetUnitInfo(unit).perInch, shown = inches * perInch;
  return shown < (unit == Unit::Millimetre ? 10 : 100) ? inches : std::round(shown) / perInch;
}

struct Lines {
  std::size_t count = 0;
  CutObjects objects{};
};

// What the jobs cut and draw of the shapes that are seen.
struct Cuts {
  std::set<std::pair<long, CZR_String>> tools{};         // the tools that cut the shapes: a holder, and a preset
  std::map<std::pair<long, CZR_String>, Lines> lines{};  // open lines, by the tools that cut them
  Lines dashed{};
  CutObjects drawn{};
  std::size_t colors = 0;  // the most colors that one job has

  // True: that holder cuts edges. Another one may cut only folds, say.
  bool HasEdgesFrom(long slot) const {
    if (tools.empty()) return slot == 0;
    const auto first = tools.lower_bound({slot, {}});
    return first != tools.end() && first->first == slot;
  }
};

// Counts the lines of a shape that a knife cuts.
void CountLines(CZR_VyrnObject& shape, const CZR_VyrnCutterSettingsToolData& tool, Cuts& cuts) {
  std::vector<CutPath> paths;
  shape.Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
  std::erase_if(paths, [](const CutPath& each) { return each.path->pierce; });
  const auto open = std::ranges::count_if(paths, [](const CutPath& each) { return !each.path->IsClosed(); });
  if (open < std::ssize(paths)) cuts.tools.emplace(tool.slot, tool.materialPreset);
  if (open == 0) return;
  const bool isDashed = shape.GetKind() == ObjectKind::Dash;
  Lines& lines = isDashed ? cuts.dashed : cuts.lines[{tool.slot, tool.materialPreset}];
  lines.count += isDashed ? 1 : std::size_t(open);
  lines.objects.push_back(&shape);
}

// Sorts the shapes that are seen by how their jobs cut them.
Cuts CountCuts(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutter& cutter) {
  std::unordered_map<std::int64_t, const CZR_VyrnCutJob*> jobOf;  // by places in the page's order
  for (const CZR_VyrnCutJob& job : jobs.GetJobs()) {
    for (const CZR_VyrnObject* const object : job.objects) jobOf.emplace(object->GetTreeOrder(), &job);
  }
  std::unordered_map<std::int64_t, const CUT_COLOR_GROUP*> colorOf;
  for (const CUT_COLOR_GROUP& color : jobs.colorGroups.groups) {
    if (color.kind != CUT_COLOR_GROUP::Solid && color.kind != CUT_COLOR_GROUP::Gradient) continue;
    for (const CZR_VyrnObject* const object : color.objects) colorOf.emplace(object->GetTreeOrder(), &color);
  }
  Cuts cuts;
  std::map<const CZR_VyrnCutJob*, std::set<const CUT_COLOR_GROUP*>> colors;
  for (CZR_VyrnObject* const shape : jobs.GetShapes()) {
    if (ZR_IsWeeding(*shape)) continue;  // a border around all is no piece
    // A shape whose lines are all its neighbours', too, may be in no job. It is a piece with a color all the same, and
    // counts for the first job, which mostly is the only one.
    const auto found = jobOf.find(shape->GetTreeOrder());
    const CZR_VyrnCutJob& job = found == jobOf.end() ? jobs.GetJobs()[0] : *found->second;
    if (ZR_IsByPen(*shape, job, cutter)) {
      cuts.drawn.push_back(shape);
      continue;
    }
    if (const auto color = colorOf.find(shape->GetTreeOrder()); color != colorOf.end())
      colors[&job].insert(color->second);
    CountLines(*shape, job.GetToolFor(*shape), cuts);
  }
  for (const auto& [job, all] : colors) cuts.colors = std::max(cuts.colors, all.size());
  return cuts;
}

// Makes the parts of the line above the buttons, in the order in which the user reads them.
class Teller {
 public:
  Teller(const CutSession& session, std::span<const CutPiece> pieces, JobOutlook& outlook)
      : m_session(session),
        m_jobs(session.jobs),
        m_things(*session.document.GetCurrentPage()),
        m_pieces(pieces),
        m_outlook(outlook) {}

  void Run() {
    const bool isLaser = m_session.cutter.GetBrand().IsLaser();
    if (m_outlook.cut.empty()) {
      Tell(ZR_SayWhyNothing(m_session)).spoilsJob = true;
      return;
    }
    const Cuts cuts = CountCuts(m_jobs, m_session.cutter);
    if (!isLaser) TellWhatSpoils(cuts);
    TellSize(isLaser);
    TellPieces();
    if (!isLaser) TellLines(cuts);
    Tell(m_jobs.plan.mirror == CutMirror() ? Text::kNotMirrored : Text::kMirrored);
    if (const std::size_t stops = m_jobs.CountJobStops(); stops > 1) Tell(Text::kJobsInTurn, stops);
    const bool isPrinted = m_jobs.plan.isPrinted || m_jobs.GetPrinted();
    if (isPrinted) TellPrintedFolds();
    if (isPrinted ? m_jobs.GetPrintedLines().haveHeldParts : m_jobs.CountTouching() > 0)
      Tell(ZR_JoinsParts(m_jobs.plan) ? Text::kPartsApart : Text::kPartsAsOne).switches = ZR_SwitchParts;
    if (isPrinted) TellWhatStaysPrinted();
    const bool isSilhouette = m_jobs.HasInside() && ZR_CutsOnlyOutside(m_jobs.plan);
    const bool hasColors = !isPrinted && !isSilhouette;  // a job for each would end a silhouette
    if (cuts.colors > 1 && hasColors && !m_jobs.plan.jobs.byColor) Tell(Text::kColorsInOne, cuts.colors);
    if (m_jobs.HasInside()) Tell(isSilhouette ? Text::kCutInside : Text::kOnlyOutside).switches = ZR_SwitchInside;
    if (!isLaser && hasColors) OfferColorJobs(cuts);
    if (const std::size_t stones = m_jobs.CountStonesLeftOut()) Tell(Text::kStonesLeftOut, stones);
    TellNotTicked();
  }

 private:
  template <class... Values>
  OutlookPart& Tell(TextId text, const Values&... values) {
    return m_outlook.parts.emplace_back(ZR_FormatText(CZR_String(text), values...));
  }
  OutlookPart& TellOf(const CutObjects& objects, TextId text, std::size_t copies = 1) {
    const Things things = m_things.Of(objects, copies);
    OutlookPart& part = Tell(text, things.name);
    part.objects = things.objects;
    return part;
  }

  CZR_String Say(double inches) const { return ZR_SayLength(RoundForLine(inches, m_unit), m_unit); }
  CZR_String SaySize(Point inches) const {
    return ZR_SaySize(RoundForLine(inches.x, m_unit), RoundForLine(inches.y, m_unit), m_unit);
  }

  void TellWhatSpoils(const Cuts& cuts);
  void TellWhatIsLeftOut();
  bool TellThickLines(const Cuts& cuts);
  std::size_t CountTiles(const CZR_DoubleRect& job) const;
  void TellSize(bool isLaser);
  void TellFeed();
  double FindFilmBefore() const;
  void TellPieces();
  void TellLines(const Cuts& cuts);
  void TellPrintedFolds();
  void TellWhatStaysPrinted();
  void OfferColorJobs(const Cuts& cuts);
  void TellNotTicked();

  const CutSession& m_session;
  const CZR_VyrnCutJobList& m_jobs;
  const UsersThings m_things;
  const std::span<const CutPiece> m_pieces;
  const Unit m_unit = ZR_GetDisplayUnit(m_session.document);
  const CopyGrid m_grid = m_jobs.GetCopies();
  const std::size_t m_copies = m_grid.isOn ? std::size_t(m_grid.columns * m_grid.rows) : 1;
  JobOutlook& m_outlook;
  CutObjects m_notTicked{};
};

void Teller::TellWhatSpoils(const Cuts& cuts) {
  if (const std::optional<TooWide> wide = ZR_FindTooWide(m_session))
    Tell(Text::kTooWide, Say(wide->reach), Say(wide->widest));
  if (const std::optional<TooLarge> large = ZR_FindTooLarge(m_session)) Tell(Text::kTooLarge, SaySize(large->largest));
  if (!ZR_CopiesFit(m_session)) Tell(Text::kCopiesDoNotFit);
  TellWhatIsLeftOut();
  if (const CutObjects open = m_jobs.FindCutOpen(m_session.cutter); !open.empty()) {
    TellOf(open, Text::kCutOpen);
    m_outlook.doubtful = open;
  }
  if (const CZR_String lost = ZR_SayLettersLost(m_session.document, m_jobs, m_session.cutter); !lost.empty())
    m_outlook.parts.emplace_back(lost);
  const bool hasThickLines = TellThickLines(cuts);
  for (OutlookPart& part : m_outlook.parts) part.spoilsJob = true;
  if (hasThickLines || m_jobs.CountStripes() > 0)
    Tell(ZR_CutsStripes(m_jobs.plan) ? Text::kOnlyMiddle : Text::kAsTheyLook).switches = ZR_SwitchStripes;
}

// Warns of objects that the tool leaves out. Those that the user has not ticked are no warning: Run tells them last.
void Teller::TellWhatIsLeftOut() {
  std::unordered_set<const CZR_VyrnObject*> unticked;
  for (const CUT_MATERIAL_PRESET_GROUP& group : m_jobs.materialGroups.groups) {
    for (const auto& [object, selected] : group.entries) {
      if (m_jobs.plan.jobs.byMaterial && !(group.selected && selected)) unticked.insert(object);
    }
  }
  const CZR_VyrnCutterSettings& settings = m_session.cutter.GetSettings();
  CutObjects drawn;
  std::map<long, CutObjects> cut;  // by the slots of their tools
  for (CZR_VyrnObject* const object : m_outlook.leftOut) {
    const bool isWanted = m_jobs.colorGroups.IsSelected(*object) && m_jobs.IsWanted(*object, m_session.cutter) &&
                          !unticked.contains(object);
    if (!isWanted)
      m_notTicked.push_back(object);
    else if (object->GetCutDrawType().value == CutDrawType::Draw)
      drawn.push_back(object);
    else
      cut[settings.ToSlot(object->GetTool().value)].push_back(object);
  }
  if (!drawn.empty()) TellOf(drawn, Text::kSetToDraw);
  for (const auto& [slot, objects] : cut) {
    const Things things = m_things.Of(objects);
    Tell(Text::kToolDraws, things.name, slot + 1).objects = things.objects;
  }
}

// Warns of thick lines, such as rings and pinstripes, that are cut along their middle. On a print they are seen anyway.
bool Teller::TellThickLines(const Cuts& cuts) {
  if (m_jobs.plan.isPrinted || m_jobs.GetPrinted()) return false;
  CutObjects thick = ZR_FindThickLines(m_jobs.GetShapes());
  std::erase_if(thick, [&cuts](const CZR_VyrnObject* line) { return std::ranges::count(cuts.drawn, line) > 0; });
  if (thick.empty()) return false;
  const Things things = m_things.Of(thick);
  Tell(Text::kAlongMiddle, ZR_SayCount(things.objects.size(), Text::kThickLines)).objects = things.objects;
  std::ranges::copy(thick, std::back_inserter(m_outlook.doubtful));
  return true;
}

std::size_t Teller::CountTiles(const CZR_DoubleRect& job) const {
  const CZR_VyrnTilingData& tiling = m_session.document.GetCurrentPage()->tiling;
  return std::size_t(std::ranges::count_if(tiling.tiles, [&](const CZR_VyrnTilingData_Tile& each) {
    return each.active && job.Overlaps(CZR_DoubleRect(tiling.GetCutRect(each)));
  }));
}

// A vertical mat goes in by its upper edge, a horizontal one by its left one. Lasers feed nothing.
void Teller::TellSize(bool isLaser) {
  // Copies lie as far apart as the bounds of all that is ticked.
  const CZR_DoubleRect box = m_grid.isOn ? m_jobs.GetBounds() : ZR_BoundsOfPaths(ZR_ListCutPaths(m_outlook.cut));
  Point size = Point{box.Width(), box.Height()} * (1 / kUnitsPerInch);
  if (m_copies > 1) {  // the grid may also have only one
    Tell(Text::kCopiesOf, m_copies, SaySize(size));
    size = m_grid.GetSize();
  }
  // The plan's copies are for jobs without marks: a printed sheet is cut once, and its grid is off.
  const std::optional<PlannedCopies>& planned = m_jobs.plan.copies;
  if (m_jobs.GetPrinted() && planned && planned->isOn) Tell(Text::kPrintedOnce);
  if (isLaser) {
    m_outlook.parts.emplace_back(SaySize(size));
    return;
  }
  const std::size_t tiles = m_jobs.plan.inTiles ? CountTiles(box) : 1;  // each tile has its own copies
  if (tiles > 1) {
    Tell(Text::kInTiles, tiles, SaySize(size));
    return;
  }
  const DocumentMat& mat = m_session.document.GetMat();
  if (mat.GetOrientation() == DocumentMat::Horizontal) std::swap(size.x, size.y);
  Tell(Text::kAcross, Say(size.x), Say(size.y));
  TellFeed();
}

// Tells by which side the mat goes in, and offers the other one.
void Teller::TellFeed() {
  const bool isTurned = m_session.edit.IsFedByOtherSide(), isRoll = m_session.cutter.GetTraits().feedsRoll;
  if (isTurned) Tell(isRoll ? Text::kTurned : Text::kShortSideFirst);
  if (ZR_CanTurn(m_session)) Tell(isTurned ? Text::kDoNotTurn : Text::kTurnMat).switches = ZR_SwitchFeedSide;
  constexpr double kFarIn = 2;  // inches
  if (const double before = FindFilmBefore(); isRoll && before > kFarIn) Tell(Text::kIntoFilm, Say(before));
}

// How many inches of film lie unused between the origin and the job. 0 for tiles and prints.
double Teller::FindFilmBefore() const {
  const bool isAround = m_jobs.GetCutMode(m_session.cutter) == CutMode::Center;
  if (m_jobs.plan.inTiles || m_jobs.plan.isPrinted || m_jobs.GetPrinted() || isAround) return 0;
  const DocumentMat& mat = m_session.document.GetMat();
  const JobOnMedia job =
      JobOnMedia::Find(m_session.cutter, mat, m_jobs.GetBounds(), m_grid, m_jobs.plan.mirror,
                       m_jobs.GetMirrorMiddle({}, m_session.cutter), m_jobs.GetCutMode(m_session.cutter));
  CZR_DoubleRect all = job.bounds;
  all.Include(ZR_MovedBox(job.bounds, job.columnStep * double(job.columns - 1) + job.rowStep * double(job.rows - 1)));
  const Point origin = mat.GetCutterOriginOnMat(m_session.cutter.GetTraits().originCorner);
  const bool isUpright = mat.GetOrientation() == DocumentMat::Vertical;
  const auto [first, last, from, length] = isUpright ? std::tuple(all.top, all.bottom, origin.y, job.media.y)
                                                     : std::tuple(all.left, all.right, origin.x, job.media.x);
  return (from > 0 ? length * kUnitsPerInch - last : first) / kUnitsPerInch;
}

// Tells how many pieces, holes and middles all copies have.
void Teller::TellPieces() {
  std::array<std::size_t, 3> all{};
  for (const CutPiece& piece : m_pieces) ++all[piece.kind];
  CZR_String text;
  for (std::size_t i = 0; const TextId kind : {Text::kPieces, Text::kHoles, Text::kMiddles}) {
    const std::size_t count = all[i++] * m_copies;
    if (count > 0) text += (text.empty() ? "" : ", ") + ZR_SayCount(count, kind);
  }
  if (text.empty()) return;
  OutlookPart& part = m_outlook.parts.emplace_back(text);
  if (all[CutPiece::LooseMiddle] > 0) part.tip = CZR_String(Text::kMiddlesFallOut);
}

// Tells of open lines: with which tool they are cut, where the edges of the pieces are cut with another one.
void Teller::TellLines(const Cuts& cuts) {
  const auto tell = [this](const Lines& lines, TextId text, const auto&... values) {
    Tell(text, ZR_SayCount(lines.count * m_copies, Text::kLines), values...).objects =
        m_things.Of(lines.objects).objects;
  };
  for (const auto& [tool, lines] : cuts.lines) {
    const auto& [slot, preset] = tool;
    if (!cuts.HasEdgesFrom(slot)) {
      tell(lines, Text::kByTool, slot + 1);
    } else if (cuts.tools.empty() || cuts.tools.contains(tool)) {
      tell(lines, Text::kCutThrough);
    } else {
      tell(lines, Text::kWithPreset, preset);
    }
  }
  if (cuts.dashed.count > 0) tell(cuts.dashed, Text::kInDashes);
  if (m_jobs.CountFolds() > 0)
    Tell(m_jobs.CountFoldsInDashes() > 0 ? Text::kCutFolds : Text::kPerforateFolds).switches = ZR_SwitchFolds;
  if (!cuts.drawn.empty()) TellOf(cuts.drawn, Text::kDrawn, m_copies);
}

// Printed dashes may be folds, as of a tent card or a box, or meant for scissors, as a coupon's: the user chooses.
void Teller::TellPrintedFolds() {
  const CutObjects folds = m_jobs.GetPrintedLines().folds;
  if (folds.empty()) return;
  const bool areCut = ZR_CutsPrintedFolds(m_jobs.plan);
  if (!areCut)
    m_outlook.parts.push_back(
        {.text = ZR_SayCount(folds.size() * m_copies, Text::kFoldsStayPrinted), .objects = m_things.Of(folds).objects});
  Tell(areCut ? Text::kOnlyPrintFolds : Text::kPerforateFolds).switches = ZR_SwitchPrintedFolds;
}

// Lines that are cut only if the user says so: one to tear at, or a tag's hole of another color than its edge.
void Teller::TellWhatStaysPrinted() {
  const CutObjects holes = m_jobs.GetPrintedLines().holes, lines = m_jobs.GetPrintedLines().own;
  if (!holes.empty())
    Tell(ZR_PrintsHoles(m_jobs.plan) ? Text::kCutHoles : Text::kOnlyPrintHoles).switches = ZR_SwitchHoles;
  if (lines.empty()) return;
  const bool areCut = ZR_CutsPrintedLines(m_jobs.plan);
  if (!areCut) TellOf(lines, Text::kStaysPrinted, m_copies);
  Tell(areCut ? Text::kOnlyPrintLines : Text::kCutLines).switches = ZR_SwitchPrintedLines;
}

// What is not ticked leaves gaps in what is cut below it, but none on bare ground, and a shine leaves none at all.
void Teller::TellNotTicked() {
  CutObjects leaveGaps, others;
  for (CZR_VyrnObject* const object : m_notTicked) (m_jobs.LeavesGap(object) ? leaveGaps : others).push_back(object);
  if (!leaveGaps.empty()) TellOf(leaveGaps, Text::kLeavesGaps);
  if (!others.empty()) TellOf(others, Text::kLeftOut);
}

// Offers a job for each color, as for two films, or one job for all of them.
void Teller::OfferColorJobs(const Cuts& cuts) {
  const bool byColor = m_jobs.plan.jobs.byColor;
  if (m_jobs.colorGroups.GetSelectedCount() > 1 && (byColor || cuts.colors > 1))
    Tell(byColor ? Text::kAllAsOneJob : Text::kJobForEachColor).switches = ZR_SwitchColorJobs;
}

}  // namespace

CZR_String ZR_SayLettersLost(const CZR_VyrnDocument& document, const CZR_VyrnCutJobList& jobs,
                             const CZR_VyrnCutter& cutter) {
  std::size_t texts = 0;
  document.GetCurrentPage()->GetRoot().Walk([&](CZR_VyrnObject& object) {
    const CZR_VyrnObjectGroupText* const text = ZR_AsTextObject(&object);
    const bool isWanted = object.IsVisible() && jobs.IsWanted(object, cutter);
    texts += text && isWanted && text->CountBeyondPath() > 0;
    return object.IsVisible() && !text;
  });
  return texts == 0 ? CZR_String() : ZR_FormatText(CZR_String(Text::kNoRoomOnCurve), ZR_SayCount(texts, Text::kTexts));
}

CZR_String ZR_SayCount(std::size_t count, TextId oneAndMany) {
  const CZR_String texts(oneAndMany);
  const std::size_t bar = texts.find('|');
  return count == 1 ? CZR_String(texts.substr(0, bar)) : ZR_FormatText(CZR_String(texts.substr(bar + 1)), count);
}

JobOutlook ZR_FindOutlook(const CutSession& session, std::span<const CutPiece> pieces) {
  JobOutlook outlook{.leftOut = session.jobs.FindNotCut(session.cutter)};
  std::unordered_set<const CZR_VyrnObject*> seen;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    std::ranges::copy_if(job.objects, std::back_inserter(outlook.cut),
                         [&seen](const CZR_VyrnObject* object) { return seen.insert(object).second; });
  }
  Teller(session, pieces, outlook).Run();
  return outlook;
}

std::vector<LabelPart> ZR_GetLabelParts(std::span<const OutlookPart> outlook) {
  std::vector<LabelPart> parts;
  for (const OutlookPart& each : outlook) {
    const auto click = each.switches ? LabelPart::Acts : each.objects.empty() ? LabelPart::None : LabelPart::Shows;
    parts.push_back({.text = each.text, .warns = each.spoilsJob, .click = click, .tip = each.tip});
  }
  return parts;
}
