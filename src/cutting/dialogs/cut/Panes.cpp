#include "cutting/dialogs/cut/Panes.h"

#include "core/MessageBox.h"
#include "core/settings/RoundLengths.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/layout/VyrnTilingDialog.h"
#include "cutting/dialogs/presets/VyrnEditMaterialPresetDialog.h"
#include "cutting/jobs/Tiles.h"
#include "cutting/jobs/TilingEdits.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"
#include "ui/RefuseValue.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kOneJob{1296}, kJobForEachColor{1297};
constexpr TextId kLayersTogether{1450}, kJobForEachLayer{1451}, kInListOrder{1452}, kPensFirst{1453};
constexpr TextId kCopiesTooWide{3167}, kCopiesTooHigh{3168};
constexpr TextId kBadWidth{3161}, kBadHeight{3162}, kBadColumns{3163}, kBadRows{3164}, kBadGapX{3165}, kBadGapY{3166};
constexpr std::pair<Code, TextId> kRefusals[] = {{"eMtw"_code, kBadWidth},   {"eMth"_code, kBadHeight},
                                                 {"eCol"_code, kBadColumns}, {"eRow"_code, kBadRows},
                                                 {"eHsp"_code, kBadGapX},    {"eVsp"_code, kBadGapY}};
}  // namespace Text

static constexpr Code kEditPreset = "bLps"_code, kEditTiles = "bEdt"_code;

CutPane::CutPane(CutSession& session) : FieldsDialog(ZR_GetDisplayUnit(session.workspace)), m_session(session) {}

void CutPane::AddTickAll(CutList& list) {
  m_ticked = &list;
  AddCheck("cCha"_code, {[&list] { return double(list.AreAllTicked()); },
                         [&list](double isOn) {
                           list.SetAllTicks(isOn != 0);
                           return true;
                         }});
  list.m_OnChange.Add([this](RowList&) {
    UpdateControlsFromData();
    m_OnChange.Fire(*this);
  });
}

void CutPane::ShowGroups() {
  m_ticked->Refill();
  UpdateControlsFromData();
}

void CutPane::ShowTicks() {
  m_ticked->Redraw();
  UpdateControlsFromData();
}

void CZR_VyrnCutSettings2Pane_Layers::InitControls() {
  JobOptions& options = m_session.jobs.plan.jobs;
  const auto gathers = [this] { return m_session.cutter.GetTraits().gathersCuts; };
  AttachControls({{"uLlv"_code, &m_list}});
  AddCheck("cLps"_code, options.byMaterial);
  AddList("mLlv"_code,
          {[&options, gathers] { return int(gathers() && options.gathersCuts); },
           [&options](int item) { options.gathersCuts = item != 0; }},
          [gathers] {
            std::vector<CZR_String> texts{CZR_String(Text::kJobForEachLayer)};
            if (gathers()) texts.emplace_back(Text::kLayersTogether);
            return texts;
          });
  AddList("mLlo"_code, options.pensFirst, {Text::kInListOrder, Text::kPensFirst});
  AddPresets();
  AddTickAll(m_list);
  ShowWhen("mLlo"_code, [&options, gathers] { return options.gathersCuts && gathers(); });
  EnableWhen({"mLlv"_code, "mLlo"_code, "cCha"_code}, [&options] { return options.byMaterial; });
  m_list.m_OnSelect.Add([this](RowList&) { UpdateControlsFromData(); });
}

// Adds the list of presets for the selected layer.
void CZR_VyrnCutSettings2Pane_Layers::AddPresets() {
  const auto presets = [this] { return m_session.cutter.GetSettings().GetMaterialPresets().List(); };
  const auto listNames = [presets] {
    std::vector<CZR_String> names;
    for (const CZR_VyrnCutMaterialPreset* const preset : presets()) names.push_back(preset->name);
    return names;
  };
  const auto find = [this, listNames] {
    const std::optional<std::size_t> row = m_list.GetSelectedRow();
    const std::vector<CZR_String> names = listNames();
    const auto name =
        row ? std::ranges::find(names, m_session.jobs.materialGroups.groups[*row].preset.name) : names.end();
    return name == names.end() ? -1 : int(name - names.begin());
  };
  const auto give = [this, presets](int item) { GivePreset(*presets().at(std::size_t(item))); };
  AddList("mLps"_code, {find, give}, listNames);
  EnableWhen({"mLps"_code, kEditPreset},
             [this] { return m_session.jobs.plan.jobs.byMaterial && m_list.GetSelectedRow(); });
}

void CZR_VyrnCutSettings2Pane_Layers::UpdateControlsFromData() {
  m_list.Enable(m_session.jobs.plan.jobs.byMaterial);
  CutPane::UpdateControlsFromData();
}

bool CZR_VyrnCutSettings2Pane_Layers::OnCommand(Code command) {
  if (command != kEditPreset) return CutPane::OnCommand(command);
  const CUT_MATERIAL_PRESET_GROUP& group = m_session.jobs.materialGroups.groups.at(m_list.GetSelectedRow().value());
  const auto edited = ZR_EditPreset(m_session.cutter, group.tool, group.preset);
  if (edited) GivePreset(*edited);
  OnValueChanged(command);
  return true;
}

void CZR_VyrnCutSettings2Pane_Layers::OnValueChanged(Code) {
  UpdateControlsFromData();
  m_OnChange.Fire(*this);
}

void CZR_VyrnCutSettings2Pane_Layers::GivePreset(const CZR_VyrnCutMaterialPreset& preset) {
  const std::size_t row = m_session.jobs.materialGroups.Refile(m_list.GetSelectedRow().value(), {}, preset);
  m_list.Refill();
  m_list.SelectRow(row);
}

void CZR_VyrnCutSettings2Pane_CutByColor::InitControls() {
  CutPlan& plan = m_session.jobs.plan;
  AttachControls({{"uClv"_code, &m_list}});
  AddList("mCtC"_code,
          {[&plan] { return int(!plan.jobs.byColor); }, [&plan](int item) { plan.jobs.byColor = item == 0; }},
          {Text::kJobForEachColor, Text::kOneJob}, [this] { m_OnChange.Fire(*this); });
  AddList("mCtU"_code,
          {[&plan] { return int(plan.byStroke); }, [this](int item) { m_session.jobs.GroupByStroke(item == 1); }},
          {Text::kFillColor, Text::kStrokeColor}, [this] {
            m_list.Refill();
            m_OnChange.Fire(*this);
          });
  AddTickAll(m_list);
}

CZR_VyrnCutSettings2Pane_Tiles::CZR_VyrnCutSettings2Pane_Tiles(CutSession& session)
    : CutPane(session), m_page(*session.document.GetCurrentPage()), m_list(m_page), m_preview(m_page.tiling, m_list) {}

void CZR_VyrnCutSettings2Pane_Tiles::InitControls() {
  AttachControls({{"uTlv"_code, &m_list}, {"uTlp"_code, &m_preview}});
  const bool& isOn = m_session.jobs.plan.inTiles;
  AddCheck("cTil"_code, m_session.jobs.plan.inTiles, [&] {
    if (m_session.Regroup([&] { return m_session.jobs.SetSplitsIntoTiles(isOn); })) m_session.showJobs();
    ShowTiles();
  });
  AddTickAll(m_list);
  ShowWhen({"cCha"_code, "uTls"_code, kEditTiles}, [&] { return isOn; });
  for (auto* const event : {&m_list.m_OnChange, &m_list.m_OnSelect})
    event->Add([this](RowList&) { m_preview.Redraw(); });
  ShowTiles();
}

void CZR_VyrnCutSettings2Pane_Tiles::ShowTiles() {
  const bool isOn = m_session.jobs.plan.inTiles;
  m_preview.Show(isOn);
  if (!isOn) return;
  ZR_UpdateTilingArea(m_page.tiling, m_page);
  if (m_page.tiling.tiles.size() == 1) ZR_RebuildTilingGrid(m_page.tiling);  // a design of another size
  m_list.Refill();
  m_preview.SetObjects({&m_page.GetRoot()}, PreviewLook::kWithEffects | DrawFlags::OutlineAll);
  m_preview.SetArea(ZR_GetTilingArea(m_page.tiling));
}

bool CZR_VyrnCutSettings2Pane_Tiles::Accept() {
  const CZR_DoubleRect all = m_page.GetRoot().GetBounds();
  const auto cuts = [&](const CZR_VyrnTilingData_Tile& each) {
    return each.active && all.Overlaps(CZR_DoubleRect(m_page.tiling.GetCutRect(each)));
  };
  if (m_session.jobs.plan.inTiles && std::ranges::none_of(m_page.tiling.tiles, cuts)) {
    ZR_ReportDeviceError(DeviceError::NothingToCut);
    return false;
  }
  return true;
}

bool CZR_VyrnCutSettings2Pane_Tiles::OnCommand(Code command) {
  if (command != kEditTiles) return CutPane::OnCommand(command);
  if (ZR_LayOutTiles(m_session.workspace, true)) ShowTiles();
  return true;
}

// The pane begins with the copies that the project was last cut with.
CopiesPane::CopiesPane(CutSession& session)
    : CutPane(session), m_copies(session.jobs.plan.copies.value_or(PlannedCopies())) {
  constexpr double kUsualSpacing = 0.1;  // inches
  const double spacing = ZR_RoundIn(GetUnit(), kUsualSpacing);
  if (!session.jobs.plan.copies) m_copies.spacing = {spacing, spacing};
}

Point CopiesPane::GetMatSize() const { return m_session.document.GetMat().GetOrientedMatSize(); }

// A side of the material: that of the mat, until the user types another length.
FieldValue CopiesPane::GetMedia(double Point::*side) {
  const auto get = [this] { return m_copies.material == Point() ? GetMatSize() : m_copies.material; };
  return FieldValue([=] { return get().*side; },
                    [=, this](double inches) {
                      Point media = get();
                      media.*side = inches;
                      m_copies.material = media == GetMatSize() ? Point() : media;
                      return true;
                    });
}

void CopiesPane::InitControls() {
  const auto say = [this](Point inches) { return ZR_SaySize(inches.x, inches.y, GetUnit()); };
  AddText("sSz1"_code, [=, this] { return say(m_session.jobs.GetCopies().design); });
  AddText("sSz2"_code, [=, this] { return say(m_session.jobs.GetCopies().GetSize()); });
  AddText("sTot"_code, [this] { return std::to_string(m_copies.columns * m_copies.rows); });
  m_tiles.CreateView("CZRNS_VyrnCutSettingsPane_TilesViewController", *this, "vTil"_code);
  constexpr FieldRange kMedia{.min = 1, .max = 1000, .decimals = 2, .least = 1, .most = 1e5, .reverts = true};
  constexpr FieldRange kSpacing{
      .min = 0, .max = 100, .step = 0.1, .decimals = 2, .least = 0, .most = 1e5, .reverts = true};
  constexpr FieldRange kCount{
      .min = 1, .max = 1000, .decimals = 0, .least = 1, .most = CopyGrid::kMost, .reverts = true};
  AddCheck("cCop"_code, m_copies.isOn);
  AddCheck("cMch"_code, m_copies.onMat, [this] { m_copies.material = {}; });
  AddCheck("cFit"_code, m_copies.fit);
  AddLength("eMtw"_code, GetMedia(&Point::x), kMedia);
  AddLength("eMth"_code, GetMedia(&Point::y), kMedia);
  AddLength("eHsp"_code, m_copies.spacing.x, kSpacing);
  AddLength("eVsp"_code, m_copies.spacing.y, kSpacing);
  AddNumber("eCol"_code, m_copies.columns, kCount);
  AddNumber("eRow"_code, m_copies.rows, kCount);
  EnableWhen({"cMch"_code, "cFit"_code, "eHsp"_code, "eVsp"_code}, [this] { return m_copies.isOn; });
  EnableWhen({"eMtw"_code, "eMth"_code}, [this] { return m_copies.isOn && !m_copies.onMat; });
  EnableWhen({"eCol"_code, "eRow"_code}, [this] { return m_copies.isOn && !m_copies.fit; });
}

void CopiesPane::ShowTotals() {
  const CopyGrid copies = m_session.jobs.GetCopies();
  m_copies.columns = copies.columns;
  m_copies.rows = copies.rows;
  UpdateControlsFromData();
}

void CopiesPane::OnValueChanged(Code code) {
  m_session.jobs.plan.copies = m_copies;
  m_OnChange.Fire(*this);
  m_session.jobs.plan.copies = m_copies;  // again, now with as many copies as fit
  if (std::ranges::count(Text::kRefusals, code, &std::pair<Code, TextId>::first)) CheckFit();
}

void CopiesPane::OnValueRefused(Code code) {
  ZR_RefuseValue(std::ranges::find(Text::kRefusals, code, &std::pair<Code, TextId>::first)->second, ZR_MB_ICONWARNING);
}

bool CopiesPane::CheckFit() const {
  constexpr double kRoundingError = 1e-9 + CopyGrid::kRounding;
  CopyGrid copies = m_session.jobs.GetCopies();
  if (m_session.jobs.plan.inTiles) {  // each job has copies of one tile
    const CZR_VyrnTilingData& tiling = m_session.document.GetCurrentPage()->tiling;
    const Point tile = ZR_GetLongestSides(tiling, m_session.jobs.GetBounds()) * (1 / kUnitsPerInch);
    copies = {m_copies, tile, GetMatSize()};
  }
  const Point over = copies.GetSize() - copies.media;
  if (over.x <= kRoundingError && over.y <= kRoundingError) return true;
  const auto refuse = [&](TextId why, double Point::*side) {
    const auto measure = [&](Point size) { return ZR_SayLength(size.*side, GetUnit()); };
    return ZR_RefuseValue(ZR_FormatText(CZR_String(why), measure(copies.GetSize()), measure(copies.media)),
                          ZR_MB_ICONWARNING);
  };
  return over.x > kRoundingError ? refuse(Text::kCopiesTooWide, &Point::x) : refuse(Text::kCopiesTooHigh, &Point::y);
}

bool CopiesPane::Accept() { return m_tiles.Accept() && (!m_copies.isOn || (UpdateDataFromControls() && CheckFit())); }
