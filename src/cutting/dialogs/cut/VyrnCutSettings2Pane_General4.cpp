#include "cutting/dialogs/cut/VyrnCutSettings2Pane_General4.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

namespace Text {
constexpr TextId kColorsCut{31204}, kLayersCut{31205};
constexpr TextId kWysiwyg{1107}, kFromOrigin{1108}, kAroundOrigin{1114};
constexpr TextId kAsSet{1109}, kCutAll{1110}, kDrawAll{1111}, kTray{1112}, kRoll{1113};
constexpr TextId kStay{1115}, kRewind{1116}, kAdvance{1117}, kAdvanceAndRewind{20105}, kAdvanceAndCutOff{20106};
constexpr TextId kAfterCut[] = {kStay, kRewind, kAdvance, kAdvanceAndRewind, kAdvanceAndCutOff};
}  // namespace Text

namespace {

using Texts = std::vector<CZR_String>;

// Binds a list to a value that `find` looks up each time, as another model has another one.
ListItem Choose(auto find) {
  return {[find] { return int(find()); },
          [find](int item) { find() = std::remove_reference_t<decltype(find())>(item); }};
}

}  // namespace

CZR_VyrnCutSettings2Pane_General4::CZR_VyrnCutSettings2Pane_General4(CutSession& session, bool offersLanguage)
    : CutPane(session),
      m_port(session.cutter),
      m_material(session.cutter, {.session = &session}),
      m_offersLanguage(offersLanguage) {}

std::function<bool()> CZR_VyrnCutSettings2Pane_General4::If(ModelFlags flags) const {
  return [this, flags] { return HasAny(GetSettings().GetTraits().flags, flags); };
}

std::function<bool()> CZR_VyrnCutSettings2Pane_General4::If(ModelFlags2 flags) const {
  return [this, flags] { return HasAny(GetSettings().GetTraits().flags2, flags); };
}

void CZR_VyrnCutSettings2Pane_General4::InitControls() {
  const CZR_VyrnCutter& cutter = m_session.cutter;
  AttachControls({{CutAnswer::kOtherCutter, &m_cutters}});
  m_cutters.ShowCutter(cutter);
  AddList("mMod"_code,
          {[&] { return int(cutter.GetModelIndex()); }, [this](int item) { m_selectModel(std::size_t(item)); }},
          [&] { return cutter.ListModels(); });
  ShowWhen({"sMod"_code, "mMod"_code}, If(ModelFlags::ModelList));
  ShowWhen(CutButton::kSettings,
           [&] { return If(ModelFlags::SettingsButton)() && ZR_HasCutDialog(cutter, CutDialog::Settings); });
  ShowWhen(CutAnswer::kTestCut, If(ModelFlags::TestButton));
  ShowWhen(CutAnswer::kReplaceTool, [&] { return HasAny(cutter.GetTraits().dialogs, CutDialog::ReplaceTool); });
  AddText("sCls"_code, [this] { return SayWhatIsCut(); });
  ShowWhen({"sCls"_code, CutButton::kTickAll}, [this] { return !SayWhatIsCut().empty(); });
  AddJobControls();
  AddMirror();
  AddAfterCut();
  AddEcraft();
  AddLanguage();
  m_port.Create(*this, "vPrt"_code);
  m_material.Create(*this, "vMat"_code);
}

void CZR_VyrnCutSettings2Pane_General4::AddJobControls() {
  // With the second mode an eclips cuts from where the user has brought its head: mostly over a scrap.
  const auto modes = [this] {
    Texts texts{CZR_String(Text::kWysiwyg),
                GetSettings().GetTraits().IsEclips() ? CZR_String("Scrap") : CZR_String(Text::kFromOrigin)};
    if (If(ModelFlags::CenterCutMode)()) texts.emplace_back(Text::kAroundOrigin);
    return texts;
  };
  const auto change = [this](int item) {
    if (m_canChangeCutMode(CutMode(item))) GetSettings().cutMode = CutMode(item);
  };
  AddList("mCmd"_code, {[this] { return int(m_session.jobs.GetCutMode(m_session.cutter)); }, change}, modes);
  ShowWhen({"sCmd"_code, "mCmd"_code}, If(ModelFlags::CutModeList));
  AddCheck("cSel"_code, m_session.jobs.onlySelected);
  AddCheck("cCar"_code, [this]() -> bool& { return GetSettings().useMat; });
  AddCheck("cFSp"_code, [this]() -> bool& { return GetSettings().useSoftwareSpeed; });
  ShowWhen("cSel"_code, If(ModelFlags::CutSelectionBox));
  ShowWhen("cCar"_code, If(ModelFlags2::MatBox));
  ShowWhen("cFSp"_code, If(ModelFlags::SoftwareSpeedBox));
  AddNumber("ePag"_code, m_session.jobs.pages, {.min = 1, .decimals = 0, .least = 1, .most = 10000});
  ShowWhen({"sPag"_code, "ePag"_code}, If(ModelFlags2::PagesBox));
}

// The mirroring is the project's, and so holds for all cutters.
void CZR_VyrnCutSettings2Pane_General4::AddMirror() {
  CutMirror& mirror = m_session.jobs.plan.mirror;
  // A job that is mirrored already can have that undone for every model.
  const auto canMirror = [isMirrored = mirror != CutMirror(), hasBoxes = If(ModelFlags::MirrorBoxes)] {
    return isMirrored || hasBoxes();
  };
  AddCheck("cMrh"_code, mirror.x);
  AddCheck("cMrv"_code, mirror.y);
  ShowWhen({"cMrh"_code, "cMrv"_code}, canMirror);
  const PlanKey page{m_session.cutter.GetPlanKey(), m_session.document.GetCurrentPage()->GetNumber()};
  // A note tells of a mirroring that was chosen for another page or cutter, until the user changes it.
  const CutMirror ofOther = m_session.jobs.plan.IsMirroredForOther(page) ? mirror : CutMirror();
  ShowWhen("sMir"_code, [&mirror, ofOther] { return mirror != CutMirror() && mirror == ofOther; });
  ShowWhen("gJob"_code, [this, canMirror] {
    using enum ModelFlags;
    return canMirror() || If(CutModeList | CutSelectionBox | AfterCutList)() ||
           If(ModelFlags2::MatBox | ModelFlags2::PagesBox)();
  });
}

void CZR_VyrnCutSettings2Pane_General4::AddAfterCut() {
  // Every cutter knows the first three. The last two come only from settings files: the list has them as long as they
  // are chosen, so that the user sees what the cutter will do.
  const auto actions = [this] {
    return Texts(Text::kAfterCut, Text::kAfterCut + std::max(3, int(GetSettings().afterCut) + 1));
  };
  AddList("mAft"_code, Choose([this]() -> auto& { return GetSettings().afterCut; }), actions);
  ShowWhen({"sAfL"_code, "mAft"_code}, If(ModelFlags::AfterCutList));
  AddLength("eAft"_code,
            {[this] { return GetSettings().advance; },
             [this](double inches) {
               GetSettings().advance = inches;
               return true;
             }},
            {.min = 0, .step = 0.1, .decimals = 2, .least = 0, .most = 1000});
  ShowWhen("eAft"_code, [this] {
    const AfterCut after = GetSettings().afterCut;
    return If(ModelFlags::AfterCutList)() && after != AfterCut::Nothing && after != AfterCut::Rewind;
  });
}

void CZR_VyrnCutSettings2Pane_General4::AddEcraft() {
  AddList("mVer"_code, Choose([this]() -> auto& { return GetSettings().ecraft.firmware; }), [] {
    return Texts{"1.x", "2.x"};
  });
  AddList("mCdm"_code, Choose([this]() -> auto& { return GetSettings().ecraft.lines; }),
          {Text::kAsSet, Text::kCutAll, Text::kDrawAll});
  AddList("mPap"_code, Choose([this]() -> auto& { return GetSettings().ecraft.paper; }), {Text::kTray, Text::kRoll});
  ShowWhen({"sVer"_code, "mVer"_code, "sCdm"_code, "mCdm"_code, "sPap"_code, "mPap"_code},
           [this] { return GetSettings().GetTraits().extras == ExtraValues::Ecraft; });
}

void CZR_VyrnCutSettings2Pane_General4::AddLanguage() {
  static constexpr long kSteps[] = {254, 508, 1016, 2540};
  AddList("mLng"_code,
          {[this] { return int(GetSettings().language == CommandLanguage::Hpgl); },
           [this](int item) { GetSettings().language = item == 0 ? CommandLanguage::Gpgl : CommandLanguage::Hpgl; }},
          [] {
            return Texts{"GPGL", "HPGL"};
          });
  const auto findSteps = [this] {
    const long* const found = std::ranges::find(kSteps, GetSettings().nominalSteps);
    return found == std::end(kSteps) ? -1 : int(found - kSteps);
  };
  AddList("mStp"_code, {findSteps, [this](int item) { GetSettings().SetResolution(kSteps[item]); }}, [] {
    return Texts{"254", "508", "1016", "2540"};
  });
  ShowWhen({"sLng"_code, "mLng"_code, "sStp"_code, "mStp"_code}, [this] {
    return m_offersLanguage && HasAny(GetSettings().GetTraits().dialogGroups, DialogGroups::Language);
  });
}

// A model without a box for the software's speed sends it, or does not, as the model's row says.
void CZR_VyrnCutSettings2Pane_General4::UpdateControlsFromData() {
  CZR_VyrnCutterSettings& settings = GetSettings();
  if (!If(ModelFlags::SoftwareSpeedBox)()) settings.useSoftwareSpeed = settings.GetTraits().defaults.useSoftwareSpeed;
  m_material.Reload();
  CutPane::UpdateControlsFromData();
}

// How many of the colors, or of the layers, are cut. Empty: all.
CZR_String CZR_VyrnCutSettings2Pane_General4::SayWhatIsCut() const {
  const JobOptions& options = m_session.jobs.plan.jobs;
  const auto say = [](TextId text, std::size_t cut, std::size_t all) {
    return cut == all ? CZR_String() : CZR_String(ZR_FormatText(CZR_String(text), cut, all));
  };
  const std::vector<CUT_MATERIAL_PRESET_GROUP>& layers = m_session.jobs.materialGroups.groups;
  const CUT_COLOR_GROUPS& colors = m_session.jobs.colorGroups;
  const auto cutLayers = std::ranges::count(layers, true, &CUT_MATERIAL_PRESET_GROUP::selected);
  return options.byMaterial && !options.byColor
             ? say(Text::kLayersCut, std::size_t(cutLayers), layers.size())
             : say(Text::kColorsCut, colors.GetSelectedCount(), colors.GetUsualCount());
}

bool CZR_VyrnCutSettings2Pane_General4::OnCommand(Code command) {
  if (command == m_cutters.GetCode()) {
    m_session.otherCutter = m_cutters.GetOther();
    if (m_session.otherCutter != 0) m_OnButton.Fire(command);
    return true;
  }
  constexpr Code kButtons[] = {CutButton::kSettings, CutAnswer::kTestCut, CutAnswer::kReplaceTool, CutButton::kTickAll};
  if (std::ranges::count(kButtons, command) == 0) return CutPane::OnCommand(command);
  m_OnButton.Fire(command);
  return true;
}

void CZR_VyrnCutSettings2Pane_General4::OnValueChanged(Code) {
  UpdateControlsFromData();
  m_OnChange.Fire(*this);
}

bool CZR_VyrnCutSettings2Pane_General4::Accept() {
  if (!UpdateDataFromControls()) return false;
  if (!If(ModelFlags::AfterCutList)()) GetSettings().afterCut = GetSettings().GetTraits().defaults.afterCut;
  return true;
}
