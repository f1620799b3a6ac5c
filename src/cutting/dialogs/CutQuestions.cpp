#include "cutting/dialogs/CutQuestions.h"

#include <unordered_set>

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "core/threads/MainQueue.h"
#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/jobs/PlacedBox.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "generators/GeneratedEffect.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "text/VyrnObjectGroupText.h"
#include "text/dialogs/LackingLetters.h"
#include "workspace/DisplayUnit.h"
#include "workspace/DoubtsDialog.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kTileTooLarge{31200}, kNoRoomOnCurve{31216}, kLeftOut{31202}, kNothingSelected{16014},
    kNothingTicked{31228}, kOutgrownEffect{23018}, kPresetsNotHere{31242}, kWideLines{31224}, kOtherTool{31232},
    kCutWithoutMarks{31226}, kPrintAndCut{31227}, kOnlyPictures{31229}, kStitches{31250}, kPicturesNotCut{31252},
    kLargerThanMat{31239}, kTooWide{31260}, kFeedLengthwise{31261};
}

namespace {

// Each of its buttons ends it.
class Question : public CZR_Dialog {
  bool OnCommand(Code command) override { return EndDialog(command), true; }
};

// Those that go into tiles were not cropped before.
CutObjects FindTilesCutOpen(const CutSession& session) {
  constexpr double kRounding = 0.1;
  const DocumentMat& mat = session.document.GetMat();
  const CZR_DoubleRect reach = ZR_ScaledBox(ZR_GetOrientedUsableArea(mat), kUnitsPerInch);
  CutObjects objects = session.jobs.colorGroups.CollectSelectedObjects();
  std::erase_if(objects, [&](const CZR_VyrnObject* object) {
    const CZR_DoubleRect box = object->GetBounds();
    return !session.jobs.IsWanted(*object, session.cutter) || !reach.Overlaps(box) ||
           ZR_Inset(reach, -kRounding).Contains(box);
  });
  return objects;
}

}  // namespace

Code ZR_WarnMatOriginNotSet() { return Question().DoModal("CZRNS_VyrnWarningMatOriginNotSetWindowController"); }

// Those of texts on curves that are too short for them.
static std::size_t CountLettersWithoutRoom(const CutSession& session) {
  std::size_t count = 0;
  session.document.GetCurrentPage()->GetRoot().Walk([&](CZR_VyrnObject& object) {
    if (!object.IsVisible()) return false;
    const CZR_VyrnObjectGroupText* const text = ZR_AsTextObject(&object);
    if (text == &object && session.jobs.IsWanted(object, session.cutter)) count += text->CountBeyondPath();
    return text != &object;
  });
  return count;
}

// The page's own: letters that are cut as one piece are none any more.
static CutObjects FindTextsCut(const CutSession& session) {
  std::unordered_set<std::int64_t> places;
  for (const CZR_VyrnObject* const object : session.jobs.colorGroups.CollectSelectedObjects()) {
    if (session.jobs.IsWanted(*object, session.cutter)) places.insert(object->GetTreeOrder());
  }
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

// Pinstripes that were drawn as strokes. What is dashed is a perforation.
CutObjects ZR_FindWideLines(const CutSession& session) {
  constexpr double kWide = kUnitsPerInch / 25.4;  // 1 mm
  CutObjects lines;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    std::ranges::copy_if(job.objects, std::back_inserter(lines), [&job](const CZR_VyrnObject* line) {
      return line->GetOwn(Attributes::FillType) == FillType::None &&
             line->GetOwn(Attributes::StrokeType) == StrokeType::Color &&
             line->GetOwn(Attributes::StrokeWidth) >= kWide && !line->GetOwn(Attributes::DashPattern) &&
             !job.GetToolFor(*line).Draws();
    });
  }
  return lines;
}

// Satin or a filling, of an embroidery that was opened for its outlines.
static bool IsStitched(const CZR_VyrnPath& path) {
  constexpr double kClose = kUnitsPerInch / 25.4;  // 1 mm
  constexpr int kMany = 20;
  int turns = 0;
  std::optional<Point> before, last;  // of those that lie apart
  for (const CZR_VyrnPathPoint* const point : path.GetPoints()) {
    const Point at = point->position;
    if (!point->IsAnchor() || (last && ZR_IsNear(*last, at, kClose))) continue;
    turns += before && ZR_DistanceToSegment(*before, *last, at) < kClose;
    before = std::exchange(last, at);
  }
  return turns >= kMany;
}

static CutObjects FindStitches(const CutSession& session) {
  CutObjects stitches;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    std::ranges::copy_if(job.objects, std::back_inserter(stitches), [&job](const CZR_VyrnObject* line) {
      const auto isStitched = [](const auto& path) { return IsStitched(*path); };
      return line->GetOwn(Attributes::FillType) == FillType::None && !job.GetToolFor(*line).Draws() &&
             std::ranges::any_of(line->GetPathList().GetPaths(), isStitched);
    });
  }
  return stitches;
}

// The sheet in the cutter may be the printed one, which only its marks place.
static std::optional<Doubt> FindUnusedMarks(const CutSession& session) {
  const SheetPtr sheet = ZR_GetLastPrint(session.document);
  if (!sheet || !ZR_CanPrintAndCut(session.cutter)) return std::nullopt;
  const auto [left, top, right, bottom] = sheet->artwork;
  return Doubt{"marks",     CZR_String(Text::kCutWithoutMarks),
               {},          ZR_FormatText("%.2f %.2f %.2f %.2f", left, top, right, bottom),
               "mP2c"_code, Text::kPrintAndCut};
}

// What is cut at a time, in units: a job, or a tile of it.
static std::vector<CZR_DoubleRect> ListSheets(const CutSession& session) {
  const CZR_VyrnTilingData& tiling = session.document.GetCurrentPage()->tiling;
  std::vector<CZR_DoubleRect> sheets;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    const CZR_DoubleRect all = ZR_GetPlacedBox(session.jobs, job, session.cutter.GetSettings().cutMode);
    if (!session.jobs.plan.inTiles) sheets.push_back(all);
    for (const CZR_VyrnTilingData_Tile& tile : tiling.tiles) {
      const CZR_DoubleRect area = tiling.GetCutRect(tile);
      if (session.jobs.plan.inTiles && tile.active && area.Overlaps(all)) sheets.push_back(ZR_Intersect(all, area));
    }
  }
  return sheets;
}

// One that takes drawings gets them whole, and shows them beside its mat.
static std::optional<Doubt> FindLargerThanMat(const CutSession& session) {
  constexpr double kRounding = 0.01;
  const Point most = session.cutter.GetTraits().largestMat;
  if (most == Point{}) return std::nullopt;
  for (const CZR_DoubleRect& sheet : ListSheets(session)) {
    const auto [across, along] = std::minmax({sheet.Width() / kUnitsPerInch, sheet.Height() / kUnitsPerInch});
    if (across < most.x + kRounding && along < most.y + kRounding) continue;
    const auto& [unit, perInch] = ZR_GetUnitInfo(ZR_GetDisplayUnit(session.document));
    const CZR_String text = ZR_FormatText(CZR_String(Text::kLargerThanMat), most.x * perInch, most.y * perInch, unit);
    return Doubt{"mat", text, {}, ZR_FormatText("%.2f %.2f", across, along)};
  }
  return std::nullopt;
}

// A ribbon's mat, say, that is as wide on the screen as the ribbon is long.
static std::optional<Doubt> FindTooWide(const CutSession& session) {
  constexpr double kRounding = 0.5;
  const ModelTraits& its = session.cutter.GetTraits();
  const DocumentMat& mat = session.document.GetMat();
  const double most = its.widestMat + kRounding;
  const auto [along, across] = mat.GetMatSize();
  if (its.widestMat == 0 || across < most) return std::nullopt;
  const bool isUpright = mat.GetOrientation() == DocumentMat::Vertical;
  const Point origin = mat.GetCutterOriginOnMat(its.originCorner);
  const double edge = isUpright ? origin.x : origin.y;
  const bool isOnMat = session.cutter.GetSettings().cutMode == CutMode::Wysiwyg && !session.jobs.plan.inTiles;
  double reach = 0;
  for (const CZR_DoubleRect& sheet : ListSheets(session)) {
    const auto [left, top, right, bottom] = ZR_ScaledBox(sheet, 1 / kUnitsPerInch);
    const auto [first, last] = isUpright ? std::pair(left, right) : std::pair(top, bottom);
    reach = std::max(reach, isOnMat ? std::max(std::abs(first - edge), std::abs(last - edge)) : last - first);
  }
  if (reach < most) return std::nullopt;
  const auto& [unit, perInch] = ZR_GetUnitInfo(ZR_GetDisplayUnit(session.document));
  const CZR_String text =
      ZR_FormatText(CZR_String(Text::kTooWide), reach * perInch, unit, its.widestMat * perInch, unit);
  const CZR_String about = ZR_FormatText("%.2f", reach);
  return along < most ? Doubt{"across", text, {}, about, "mMoL"_code, Text::kFeedLengthwise}
                      : Doubt{"across", text, {}, about};
}

// Folds for a creasing tip, say, that the only blade would cut through with all else. Dashes hold them together.
static CutObjects FindLinesOfOtherTool(const CutSession& session) {
  const CZR_VyrnCutterSettings& settings = session.cutter.GetSettings();
  CutObjects lines;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    CutObjects others = job.objects;
    std::erase_if(others, [&](const CZR_VyrnObject* line) {
      const long tool = line->GetTool().value;
      return settings.ToSlot(tool) == tool || line->GetOwn(Attributes::DashPattern) || job.GetToolFor(*line).Draws();
    });
    if (others.size() < job.objects.size()) lines.insert(lines.end(), others.begin(), others.end());
  }
  return lines;
}

// A sticker that came as a mere picture, beside others that brought their lines. One with lines on it is there for
// them.
static CutObjects FindPicturesNotCut(const CutSession& session) {
  CutObjects pictures;
  const bool isOnlyOne = session.jobs.GetJobs().empty();  // that is told in other words
  if (isOnlyOne || session.cutter.GetBrand().IsLaser() || session.jobs.plan.showsMarks) return pictures;
  ZR_CollectVisibleImages(session.document.GetCurrentPage()->GetRoot(), pictures);
  std::erase_if(pictures, [&](const CZR_VyrnObject* picture) {
    const CZR_DoubleRect& box = picture->GetBounds();  // a neighbour may reach into its see-through corners
    const auto isOn = [&box](const CZR_VyrnObject* line) {
      return box.Contains(line->GetBounds().Center()) || line->GetBounds().Contains(box.Center());
    };
    return picture->GetCutDrawType().value == CutDrawType::None || !session.jobs.IsWanted(*picture, session.cutter) ||
           std::ranges::any_of(session.jobs.colorGroups.groups,
                               [&](const CUT_COLOR_GROUP& color) { return std::ranges::any_of(color.objects, isOn); });
  });
  return pictures;
}

std::vector<Doubt> ZR_FindDoubts(const CutSession& session, bool isPrinted) {
  const CZR_VyrnCutJobList& jobs = session.jobs;
  std::vector<Doubt> doubts = jobs.GetRemedied();
  const CZR_VyrnPage& page = *session.document.GetCurrentPage();
  const CZR_VyrnObject* const all = &page.GetRoot();
  if (std::optional<Doubt> marks = isPrinted ? std::nullopt : FindUnusedMarks(session)) doubts.push_back(*marks);
  if (ZR_HasOutgrownEffect(*all))
    doubts.push_back({"effect", CZR_String(Text::kOutgrownEffect), {}, ZR_NameObjects({&all, 1})});
  if (const std::size_t letters = CountLettersWithoutRoom(session))
    doubts.push_back({"curve", ZR_FormatText(CZR_String(Text::kNoRoomOnCurve), letters), {}, std::to_string(letters)});
  if (const CZR_String presets = jobs.NamePresetsNotHere(session.cutter); !presets.empty())
    doubts.push_back({"presets", ZR_FormatText(CZR_String(Text::kPresetsNotHere), presets), {}, presets});
  if (const CutObjects pictures = FindPicturesNotCut(session); !pictures.empty() && !isPrinted && !page.printed)
    doubts.push_back({"mere pictures",
                      ZR_FormatText(CZR_String(Text::kPicturesNotCut), pictures.size()),
                      {},
                      ZR_NameObjects(pictures)});
  if (const CutObjects wide = ZR_FindWideLines(session); !wide.empty() && !session.cutter.GetBrand().IsLaser())
    doubts.push_back({"wide", ZR_FormatText(CZR_String(Text::kWideLines), wide.size()), {}, ZR_NameObjects(wide)});
  if (const CutObjects stitches = FindStitches(session); !stitches.empty() && !session.cutter.GetBrand().IsLaser())
    doubts.push_back(
        {"stitches", ZR_FormatText(CZR_String(Text::kStitches), stitches.size()), {}, ZR_NameObjects(stitches)});
  if (const CutObjects lines = FindLinesOfOtherTool(session); !lines.empty() && !session.cutter.GetBrand().IsLaser())
    doubts.push_back({"tool", ZR_FormatText(CZR_String(Text::kOtherTool), lines.size()), {}, ZR_NameObjects(lines)});
  if (const CutObjects left = jobs.FindLeftOut(session.cutter); !left.empty())
    doubts.push_back({"lines", CZR_String(Text::kLeftOut), {}, ZR_NameObjects(left)});
  CutObjects cutOpen = jobs.FindCutOpen(session.cutter);
  if (cutOpen.empty() && isPrinted) cutOpen = FindTilesCutOpen(session);
  ZR_AddBeyondReach(doubts, cutOpen, jobs.FindBeyond(session.cutter));
  if (const CZR_String lacking = ZR_SayLackingLetters(FindTextsCut(session)); !lacking.empty())
    doubts.push_back({"lacking", lacking, {}, lacking});
  if (const std::optional<Doubt> larger = FindLargerThanMat(session)) doubts.push_back(*larger);
  if (const std::optional<Doubt> wide = FindTooWide(session)) doubts.push_back(*wide);
  const CZR_VyrnTilingData& tiling = page.tiling;
  if (const std::optional<std::size_t> tile = jobs.FindTileOutOfReach(tiling); tile && !isPrinted) {
    const CZR_Rect& area = tiling.tiles[*tile].area;
    doubts.push_back({"tile",
                      ZR_FormatText(CZR_String(Text::kTileTooLarge), *tile + 1),
                      {},
                      ZR_FormatText("%d %d %d %d", area.left, area.top, area.right, area.bottom)});
  }
  return doubts;
}

// Once all windows of the cut are closed: it changes the page.
static std::function<void(Code)> MendAfter(const CutSession& session) {
  return [&workspace = session.workspace](Code command) {
    ZR_PostToMain([&workspace, command] { ZR_CloseModals([&workspace, command] { workspace.OnCommand(command); }); });
  };
}

void ZR_TakeChoices(CutSession& session) {
  if (session.jobs.TakeAnswers(session.cutter) && session.showJobs) session.showJobs();
}

// Most of what is asked is put right in the drawing, for which the user leaves all windows of the cut.
static void HoldBack(CutSession& session) {
  CutPlan before = session.jobs.plan;
  session.jobs.KeepChoices();
  session.jobs.KeepToolsOfLayers(session.cutter, session.cutter.GetSettings());
  session.edit.HoldBack(session.cutter.GetSettings());
  session.jobs.plan = std::move(before);
}

bool ZR_AgreesToJobs(CutSession& session, bool isPrinted, std::vector<Doubt> more) {
  std::ranges::move(ZR_FindDoubts(session, isPrinted), std::back_inserter(more));
  if (!ZR_SettleDoubts(std::move(more), session.jobs.plan.answers, MendAfter(session))) {
    if (!isPrinted) HoldBack(session);
    return false;
  }
  ZR_TakeChoices(session);
  return true;
}

void ZR_ReviewJobs(CutSession& session) {
  if (ZR_ReviewDoubts(session.jobs.GetRemedied(), session.jobs.plan.answers, MendAfter(session)))
    ZR_TakeChoices(session);
}

static bool HasOnlyPictures(const CZR_VyrnPage& page) {
  std::size_t pictures = 0, others = 0;
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (!object.IsGroup()) ++(object.GetKind() == ObjectKind::Image ? pictures : others);
  });
  return pictures > 0 && others == 0;
}

void ZR_TellOfNothingToCut(const CutSession& session) {
  const CZR_VyrnCutJobList& jobs = session.jobs;
  const auto isLeftOut = [](const auto& group) { return !group.selected; };
  if (jobs.TakesSelectionOnly(session.cutter) &&
      session.document.GetCurrentPage()->GetSelection().CountObjects() == 0) {
    ZR_MessageBoxById(Text::kNothingSelected);
  } else if (std::ranges::any_of(jobs.colorGroups.groups, isLeftOut) ||
             std::ranges::any_of(jobs.materialGroups.groups, isLeftOut)) {
    ZR_MessageBoxById(Text::kNothingTicked);
  } else if (HasOnlyPictures(*session.document.GetCurrentPage())) {
    ZR_MessageBoxById(Text::kOnlyPictures);
  } else {
    ZR_ReportDeviceError(DeviceError::NothingToCut);
  }
}

Code ZR_AskToRepeatCut() {
  return Question().DoModal("CZRNS_VyrnCutRepeatWindowController") == "bRep"_code ? "bRep"_code : "ok  "_code;
}

CZR_VyrnProgressCricutDialog::CZR_VyrnProgressCricutDialog(std::string_view title)
    : CZR_VyrnProgressDialog(title, "CZRNS_VyrnProgressCricutWindowController") {
  SetCanCancel(true);
  SetCanPause(false);
}

void CZR_VyrnProgressCricutDialog::ShowMachine(const Machine& machine) {
  {
    const std::lock_guard lock(m_machineMutex);
    m_machine = machine;
  }
  UpdateSoon();
}

void CZR_VyrnProgressCricutDialog::InitControls() {
  CZR_VyrnProgressDialog::InitControls();
  AttachControls({{"sMat"_code, &m_values[0]},
                  {"sCrt"_code, &m_values[1]},
                  {"sFrm"_code, &m_values[2]},
                  {"sMtk"_code, &m_labels[0]},
                  {"sCtk"_code, &m_labels[1]},
                  {"sFrk"_code, &m_labels[2]},
                  {"bRef"_code, &m_refresh},
                  {"bCut"_code, &m_cut}});
}

void CZR_VyrnProgressCricutDialog::UpdateControlsFromData() {
  CZR_VyrnProgressDialog::UpdateControlsFromData();
  const std::lock_guard lock(m_machineMutex);
  for (std::size_t i = 0; const CZR_String& text : {m_machine.mat, m_machine.cartridge, m_machine.firmware}) {
    m_values[i].SetText(text);
    m_labels[i++].Show(!text.empty());
  }
  m_refresh.Enable(m_machine.canRefresh && CanCancel());
  m_cut.Enable(m_machine.canCut && CanCancel());
}

bool CZR_VyrnProgressCricutDialog::OnCommand(Code command) {
  const bool refreshes = command == m_refresh.GetCode();
  if (!refreshes && command != m_cut.GetCode()) return CZR_VyrnProgressDialog::OnCommand(command);
  {
    const std::lock_guard lock(m_machineMutex);
    if (refreshes) m_machine = {};
    m_machine.canCut = m_machine.canRefresh = false;
  }
  if (refreshes) SetCanPause(false), SetStatus({});
  UpdateControlsFromData();
  (refreshes ? m_OnRefresh : m_OnCut).Fire(*this);
  return true;
}
