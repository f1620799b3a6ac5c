#include "engrave/dialogs/panes/General.h"

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "ui/windows/FileDialog.h"
#include "ui/windows/VyrnRenameDialog.h"

namespace Text {
constexpr TextId kFirstEngraveType{1374}, kOwnValues{1339};
constexpr TextId kPresetAndPen{28010}, kTwoPresets{28011};
constexpr TextId kAddEngravePreset{28000};
constexpr TextId kEngravePresetName{28001};
constexpr TextId kReplaceEngravePresetTitle{28002};
constexpr TextId kReplaceEngravePreset{28003};
constexpr TextId kCannotSaveEngravePreset{28004};
constexpr TextId kCannotReadEngravePreset{28005};
constexpr TextId kIsNoEngravePreset{28006};
constexpr TextId kCannotDeleteEngravePreset{28007};
}  // namespace Text

using General = CZR_VyrnEngraveSettingsPane_General;

void General::InitControls() {
  AttachControls({{"mMod"_code, &m_model},
                  {"mPrs"_code, &m_presets},
                  {"cSel"_code, &m_selectionOnly},
                  {"sTwo"_code, &m_twoPresets},
                  {"bTwo"_code, &m_takeOther}});
  m_model.SetItems(m_owner.GetCutter().ListModels());
  m_ports.Create(*this, "vPrt"_code);
  AddList("mTyp"_code, &Preset::markMode, Text::kFirstEngraveType, 4);
  AddList("mDpi"_code, &Preset::resolutionIndex, [this] {
    Choices choices;
    for (const auto& [index, dpi] : ZR_ListResolutions(GetModel())) choices.emplace_back(std::to_string(dpi), index);
    return choices;
  });
  AddCheck("cMir"_code, &Preset::mirror);
  AddCheck("cInv"_code, &Preset::invert);
  AddCheck("cImm"_code, &Preset::immediate);
  AddCheck("cAct"_code, &Preset::useAccArea);
}

void General::ShowRules() {
  m_model.SetCurSel(int(m_owner.GetCutter().GetModelIndex()));
  if (std::exchange(m_presetNames, GetPresets().ListNames()) != m_presetNames) m_presets.SetItems(m_presetNames);
  m_presets.SetCurSel(int(GetPresets().GetCurrentIndex()));
  m_selectionOnly.SetCheck(m_owner.GetJobs().onlySelected);
  ShowTwoPresets();
  EnableIf(GetPresets().IsUserPresetCurrent(), {"bRem"_code});  // shown always: or the others would move
  ShowIf(GetPreset().markMode != MarkMode::ByColor, {"cInv"_code});
  EnableIf(GetPreset().CanInvert(), {"cInv"_code});
}

// The one on the bed may be either of them.
void General::ShowTwoPresets() {
  const auto& two = m_owner.GetTwoPresets();
  if (two) {
    const auto describe = [&](const ChosenPreset& its, const ChosenPreset& other) -> CZR_String {
      const CZR_String name = its.name.empty() ? CZR_String(Text::kOwnValues) : its.name;
      const auto [pen, unlike] = std::ranges::mismatch(its.values.pens, other.values.pens);
      if (pen == its.values.pens.end()) return name;
      return ZR_FormatText(CZR_String(Text::kPresetAndPen), name, pen - its.values.pens.begin() + 1, pen->power,
                           pen->speed);
    };
    m_twoPresets.SetText(
        ZR_FormatText(CZR_String(Text::kTwoPresets), describe((*two)[0], (*two)[1]), describe((*two)[1], (*two)[0])));
  }
  m_twoPresets.Show(two.has_value());
  m_takeOther.Show(two.has_value());
}

// That of the last job, or, where that is taken already, the project's.
void General::TakeOtherPreset() {
  const auto& two = m_owner.GetTwoPresets();
  if (!two) return;
  Preset current = GetPreset();
  current.mirror = false;
  GetPresets().TakeMaterial((*two)[ZR_BurnsAlike(current, (*two)[1].values, GetModel()) ? 0 : 1]);
}

bool General::CanSend() const {
  const CZR_VyrnDevicePort& port = m_owner.GetCutter().GetSettings().GetPort();
  return port.kind != PortKind::Tcp || !port.path.empty();
}

bool General::OnCommand(Code command) {
  switch (command) {
    case "mMod"_code:
      m_owner.GetCutter().SetModelIndex(std::size_t(m_model.GetCurSel()));
      m_ports.Reload();
      return m_owner.OnModelChanged(), true;
    case "cSel"_code:
      m_owner.GetJobs().onlySelected = m_selectionOnly.GetCheck();
      return m_owner.OnOtherObjects(), true;
    case "mPrs"_code:
      GetPresets().SelectAt(std::size_t(m_presets.GetCurSel()));
      break;
    case "bTwo"_code:
      TakeOtherPreset();
      break;
    case "bAdd"_code:
      OnAddPreset();
      break;
    case "bRem"_code:
      OnRemovePreset();
      break;
    case "bOpn"_code:
      OnOpenPreset();
      break;
    default:
      return EngravePane::OnCommand(command);
  }
  m_owner.OnPresetChosen();
  return true;
}

void General::OnAddPreset() {
  const auto save = [this](const CZR_String& typed) {
    const std::string_view name = ZR_Trim(typed);
    if (name.empty()) return ZR_MessageBoxById(Text::kPresetNameMissing), false;
    const CZR_MessageBox question{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(Text::kReplaceEngravePresetTitle),
                                  ZR_FormatText(CZR_String(Text::kReplaceEngravePreset), name)};
    if (GetPresets().FindUserPreset(name) && question.Show() != "ok  "_code) return false;
    return GetPresets().SaveCurrentAs(name) || (ZR_MessageBoxById(Text::kCannotSaveEngravePreset, name), false);
  };
  CZR_VyrnRenameDialog::Ask({.title = Text::kAddEngravePreset, .label = Text::kEngravePresetName, .accepts = save});
}

void General::OnRemovePreset() {
  if (!GetPresets().IsUserPresetCurrent() || GetPresets().DeleteCurrent()) return;
  ZR_MessageBoxById(Text::kCannotDeleteEngravePreset, m_presetNames[GetPresets().GetCurrentIndex()]);
}

void General::OnOpenPreset() {
  using enum CZR_VyrnEngravePresetManager::FileProblem;
  for (const CZR_Path& file : ZR_OpenFiles({}).paths) {
    const auto problem = GetPresets().Import(file);
    if (problem == Unreadable) ZR_MessageBoxById(Text::kCannotReadEngravePreset, file.GetFilename());
    if (problem == NoPreset) ZR_MessageBoxById(Text::kIsNoEngravePreset, file.GetFilename());
    if (problem == Unwritable) ZR_MessageBoxById(Text::kCannotSaveEngravePreset, file.GetStem());
  }
}
