#include "cutting/dialogs/presets/PresetDialogs.h"

#include <deque>

#include "core/Expects.h"
#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/presets/ToolValues.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlEditBox.h"

namespace Text {
constexpr TextId kReplaceTitle{1266}, kReplace{1267}, kNameIsBuiltIn{1454};
constexpr TextId kPresetsNotSaved{20100};
}  // namespace Text

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

CZR_String ShowLength(const CZR_VyrnCutterSettings& settings, BladeLength which, bool isIndex, std::int64_t steps,
                      std::int64_t index) {
  return ZR_FormatText(
      "%.2f mm", isIndex ? ZR_GetBladeLengthAt(which, index) : settings.FromDeviceX(Unit::Millimetre, double(steps)));
}

CZR_String ShowValue(const CZR_VyrnCutterSettings& settings, const ValueScale& scale, long value) {
  const bool isSimple = settings.useSimpleSpeed && !scale.simple.empty();
  return isSimple ? CZR_String(std::to_string(scale.ToSimple(value))) : scale.Format(value);
}

// None: the box is empty, and the user was told to enter a name.
std::optional<CZR_String> ReadName(CZR_ControlEditBox& box) {
  const CZR_String name(ZR_Trim(box.GetText()));
  if (!name.empty()) return name;
  ZR_MessageBoxById(Text::kPresetNameMissing);
  return {};
}

class CZR_VyrnCutAddPreset4Dialog : public FieldsDialog {
 public:
  CZR_VyrnCutAddPreset4Dialog(CZR_VyrnCutter& cutter, Preset preset) : m_cutter(cutter), m_preset(std::move(preset)) {}

  const Preset* added = nullptr;

 private:
  struct Row {
    PresetValues bits;
    bool isKept;
  };

  void InitControls() override;
  bool UpdateDataFromControls() override;

  CZR_VyrnCutter& m_cutter;
  Preset m_preset;
  CZR_ControlEditBox m_name;
  std::deque<Row> m_rows;
};

// Adds a row for each value: its text, and a check box that keeps it in the preset.
void CZR_VyrnCutAddPreset4Dialog::InitControls() {
  using enum PresetValues;
  const CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  const ModelTraits& traits = settings.GetTraits();
  const Preset& preset = m_preset;
  const auto has = [&](PresetValues bits) { return HasAny(preset.defined, bits); };
  const std::vector<CZR_String> qualities = ZR_ListQualities();
  const struct {
    Code check, text;
    PresetValues bits;
    CZR_String value;
  } rows[] = {
      {"cSpd"_code, "sSpd"_code, Speed, ShowValue(settings, traits.speed, preset.speed)},
      {"cPrs"_code, "sPrs"_code, Pressure, ShowValue(settings, traits.pressure, preset.pressure)},
      {"cPrS"_code, "sPrS"_code, SecondPressure, ShowValue(settings, traits.pressure, preset.secondPressure)},
      {"cHld"_code, "sHld"_code, Blade, preset.blade},
      {"cBlo"_code, "sBlo"_code, BladeOffset | BladeOffsetIndex,
       ShowLength(settings, BladeLength::Offset, !has(BladeOffset), preset.bladeOffset, preset.bladeOffsetIndex)},
      {"cOvr"_code, "sOvr"_code, Overcut | OvercutIndex,
       ShowLength(settings, BladeLength::Overcut, !has(Overcut), preset.overcut, preset.overcutIndex)},
      {"cMlc"_code, "sMlc"_code, MultiCut, std::to_string(preset.multiCut)},
      {"cQul"_code, "sQul"_code, Quality,
       std::size_t(preset.quality) < qualities.size() ? qualities[std::size_t(preset.quality)] : ""},
      {"cCdp"_code, "sCdp"_code, StartDepth | EndDepth, ZR_FormatText("%d, %d", preset.startDepth, preset.endDepth)},
      {"cSpU"_code, "sSpU"_code, MoveSpeed, ShowValue(settings, traits.speed, preset.moveSpeed)},
      {"cSpP"_code, "sSpP"_code, PlungeSpeed, std::to_string(preset.plungeSpeed)},
      {"cSpL"_code, "sSpL"_code, LiftSpeed, std::to_string(preset.liftSpeed)},
      {"cBlD"_code, "sBlD"_code, BladeDepth, std::to_string(preset.bladeDepth + 1)},
  };
  AttachControls({{"eNam"_code, &m_name}});
  m_name.SetText(preset.name);
  m_name.SelectAllText();
  AddText("sTyp"_code, [&preset] { return CZR_String(preset.type == Preset::Cut ? Text::kCut : Text::kDraw); });
  PresetValues listed{};
  for (const auto& [check, text, bits, value] : rows) {
    const bool isDefined = has(bits);
    listed |= bits;
    AddCheck(check, m_rows.emplace_back(bits, isDefined).isKept);
    AddText(text, [shown = isDefined ? value : ""] { return shown; });
    EnableWhen(check, [isDefined] { return isDefined; });
    // The first rows keep their places, empty and grey, also for a cutter without these values.
    const bool isShown = isDefined || HasAny(bits, Speed | Pressure | Blade | BladeOffset | Overcut);
    ShowWhen({check, text}, [isShown] { return isShown; });
  }
  ZR_EXPECTS(!HasAny(preset.defined, ~listed));  // the user could not leave out a value without a row
}

// A replaced preset changes how objects are cut in every document: they keep only its name.
bool CZR_VyrnCutAddPreset4Dialog::UpdateDataFromControls() {
  const std::optional<CZR_String> name = ReadName(m_name);
  if (!name) return false;
  CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  CZR_VyrnCutMaterialPresetManager& presets = settings.GetMaterialPresets();
  const Preset* const taken = presets.FindByName(*name);
  if (taken && (taken->locked || taken->custom)) {
    ZR_MessageBoxById(Text::kNameIsBuiltIn, *name);
    return false;
  }
  if (taken && !ZR_Ask(Text::kReplaceTitle, Text::kReplace, *name)) return false;

  m_preset.name = *name;
  for (const Row& row : m_rows) {
    if (!row.isKept) m_preset.defined &= ~row.bits;
  }
  // Tools that have the replaced preset leave it if it was for the other kind of tool.
  if (taken && taken->type != m_preset.type) settings.DeleteMaterialPreset(*name);
  presets.DeletePreset(*name);
  added = presets.InsertUserPreset(m_preset);
  ZR_FollowPresets(settings, *name);  // the values of the last job stay as they were
  ZR_SavePresets(m_cutter);
  return true;
}

class CZR_VyrnCutAddBladePreset4Dialog : public FieldsDialog {
 public:
  CZR_VyrnCutAddBladePreset4Dialog(CZR_VyrnCutter& cutter, CZR_VyrnBladePreset blade)
      : m_cutter(cutter), m_blade(std::move(blade)) {}

  const CZR_VyrnBladePreset* added = nullptr;

 private:
  void InitControls() override {
    using enum BladeValues;
    AttachControls({{"eNam"_code, &m_name}});
    m_name.SetText(m_blade.name);
    m_name.SelectAllText();
    AddList("mTyp"_code, m_blade.type, {Text::kCut, Text::kDraw});
    const auto has = [this](BladeValues bits) { return HasAny(m_blade.defined, bits); };
    const CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
    AddText("sBlo"_code, [=, this, &settings] {
      return ShowLength(settings, BladeLength::Offset, !has(Offset), m_blade.offset, m_blade.offsetIndex);
    });
    AddText("sOvr"_code, [=, this, &settings] {
      return ShowLength(settings, BladeLength::Overcut, !has(Overcut), m_blade.overcut, m_blade.overcutIndex);
    });
    ShowWhen({"sBlL"_code, "sBlo"_code}, [has] { return has(Offset | OffsetIndex); });
    ShowWhen({"sOvL"_code, "sOvr"_code}, [has] { return has(Overcut | OvercutIndex); });
  }

  bool UpdateDataFromControls() override {
    const std::optional<CZR_String> name = ReadName(m_name);
    if (!name) return false;
    CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
    CZR_VyrnBladePresetManager& blades = settings.GetBladePresets();
    const CZR_VyrnBladePreset* const taken = blades.FindUserByName(*name);
    if (taken && !ZR_Ask(Text::kReplaceTitle, Text::kReplace, *name)) return false;

    m_blade.name = taken ? taken->name : *name;
    // Tools that have the replaced blade leave it if it was for the other kind of tool.
    if (taken && taken->type != m_blade.type) settings.DeleteBladePreset(m_blade.name);
    blades.DeletePreset(m_blade.name);
    blades.InsertUserPreset(m_blade);
    m_cutter.ChangeForGood([this](CZR_VyrnCutterSettings& kept) {  // the blade may still be in a holder
      for (long slot = 0; slot < kept.GetToolCount(); ++slot) {
        CZR_VyrnCutterSettingsToolData& tool = kept.GetTool(slot, m_blade.type);
        if (!tool.isBladeBuiltIn && tool.bladePreset == m_blade.name) tool.SetBladePreset(m_blade);
      }
    });
    added = blades.FindUserByName(m_blade.name);
    ZR_SavePresets(m_cutter);
    return true;
  }

  CZR_VyrnCutter& m_cutter;
  CZR_VyrnBladePreset m_blade;
  CZR_ControlEditBox m_name;
};

}  // namespace

void ZR_SavePresets(const CZR_VyrnCutter& cutter) {
  if (const WriteResult result = cutter.SavePresets(); !result)
    ZR_TellNotKept(Text::kPresetsNotSaved, cutter.GetPresetFolder(), result);
}

const Preset* ZR_AddPreset(CZR_VyrnCutter& cutter, Preset preset) {
  CZR_VyrnCutAddPreset4Dialog dialog(cutter, std::move(preset));
  dialog.DoModal("CZRNS_VyrnCutAddPresetWindowController");
  return dialog.added;
}

const CZR_VyrnBladePreset* ZR_AddPreset(CZR_VyrnCutter& cutter, CZR_VyrnBladePreset blade) {
  CZR_VyrnCutAddBladePreset4Dialog dialog(cutter, std::move(blade));
  dialog.DoModal("CZRNS_VyrnCutAddBladePresetWindowController");
  return dialog.added;
}
