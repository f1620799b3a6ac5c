#include "cutting/dialogs/presets/PresetDialogs.h"

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/presets/ToolValues.h"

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

bool MayReplace(const CZR_String& name) {
  return CZR_MessageBox{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(Text::kReplaceTitle),
                        ZR_FormatText(CZR_String(Text::kReplace), name)}
             .Show() == "ok  "_code;
}

}  // namespace

void ZR_SavePresets(const CZR_VyrnCutter& cutter) {
  if (const WriteResult result = cutter.SavePresets(); !result)
    ZR_TellNotKept(Text::kPresetsNotSaved, cutter.GetPresetFolder(), result);
}

const Preset* CZR_VyrnCutAddPreset4Dialog::Run() {
  DoModal("CZRNS_VyrnCutAddPresetWindowController");
  return m_added;
}

void CZR_VyrnCutAddPreset4Dialog::InitControls() {
  using enum PresetValues;
  const CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  const ModelTraits& traits = settings.GetTraits();
  const Preset& its = m_preset;
  const auto has = [&](PresetValues bits) { return HasAny(its.defined, bits); };
  const std::vector<CZR_String> qualities = ZR_ListQualities();
  const struct {
    Code check, text;
    PresetValues bits;
    CZR_String value;
  } rows[] = {
      {"cSpd"_code, "sSpd"_code, Speed, ShowValue(settings, traits.speed, its.speed)},
      {"cPrs"_code, "sPrs"_code, Pressure, ShowValue(settings, traits.pressure, its.pressure)},
      {"cPrS"_code, "sPrS"_code, SecondPressure, ShowValue(settings, traits.pressure, its.secondPressure)},
      {"cHld"_code, "sHld"_code, Blade, its.blade},
      {"cBlo"_code, "sBlo"_code, BladeOffset | BladeOffsetIndex,
       ShowLength(settings, BladeLength::Offset, !has(BladeOffset), its.bladeOffset, its.bladeOffsetIndex)},
      {"cOvr"_code, "sOvr"_code, Overcut | OvercutIndex,
       ShowLength(settings, BladeLength::Overcut, !has(Overcut), its.overcut, its.overcutIndex)},
      {"cMlc"_code, "sMlc"_code, MultiCut, std::to_string(its.multiCut)},
      {"cQul"_code, "sQul"_code, Quality,
       std::size_t(its.quality) < qualities.size() ? qualities[std::size_t(its.quality)] : ""},
      {"cCdp"_code, "sCdp"_code, StartDepth | EndDepth, ZR_FormatText("%d, %d", its.startDepth, its.endDepth)},
      {"cSpU"_code, "sSpU"_code, MoveSpeed, ShowValue(settings, traits.speed, its.moveSpeed)},
      {"cSpP"_code, "sSpP"_code, PlungeSpeed, std::to_string(its.plungeSpeed)},
      {"cSpL"_code, "sSpL"_code, LiftSpeed, std::to_string(its.liftSpeed)},
      {"cBlD"_code, "sBlD"_code, Passes, std::to_string(its.passes + 1)},
  };
  AttachControls({{"eNam"_code, &m_name}, {"sTyp"_code, &m_type}});
  m_name.SetText(its.name);
  m_name.SelectAllText();
  m_type.SetText(CZR_String(its.type == Preset::Cut ? Text::kCut : Text::kDraw));
  for (const auto& [check, text, bits, value] : rows) {
    Row& row = m_rows.emplace_back(bits);
    AttachControls({{check, &row.check}, {text, &row.text}});
    row.check.SetCheck(has(bits));
    row.text.SetText(has(bits) ? value : "");
    const bool isAlwaysShown = HasAny(bits, Speed | Pressure | Blade | BladeOffset | Overcut);
    row.check.Enable(has(bits));
    row.check.Show(isAlwaysShown || has(bits));
    row.text.Show(isAlwaysShown || has(bits));
  }
}

// Objects are cut with what their preset's name stands for then, so those of every document follow a replaced one.
bool CZR_VyrnCutAddPreset4Dialog::UpdateDataFromControls() {
  const std::optional<CZR_String> name = ReadName(m_name);
  if (!name) return false;
  CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  CZR_VyrnCutMaterialPresetManager& presets = settings.GetMaterialPresets();
  const Preset* const taken = presets.FindByName(*name);
  if (taken && (taken->locked || taken->custom)) return ZR_MessageBoxById(Text::kNameIsBuiltIn, *name), false;
  if (taken && !MayReplace(*name)) return false;

  m_preset.name = *name;
  for (const Row& row : m_rows) {
    if (!row.check.GetCheck()) m_preset.defined &= ~row.bits;
  }
  if (taken && taken->type != m_preset.type) settings.DeleteMaterialPreset(*name);
  presets.DeletePreset(*name);
  m_added = presets.InsertUserPreset(m_preset);
  ZR_FollowPresets(settings, *name);  // what the last job was cut with stays as it was
  ZR_SavePresets(m_cutter);
  return true;
}

const CZR_VyrnBladePreset* CZR_VyrnCutAddBladePreset4Dialog::Run() {
  if (DoModal("CZRNS_VyrnCutAddBladePresetWindowController") != "ok  "_code) return nullptr;
  return m_cutter.GetSettings().GetBladePresets().FindUserByName(m_blade.name);
}

void CZR_VyrnCutAddBladePreset4Dialog::InitControls() {
  AttachControls({{"eNam"_code, &m_name},
                  {"mTyp"_code, &m_type},
                  {"sBlL"_code, &m_offsetLabel},
                  {"sBlo"_code, &m_offset},
                  {"sOvL"_code, &m_overcutLabel},
                  {"sOvr"_code, &m_overcut}});
  using enum BladeValues;
  const CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  const auto has = [this](BladeValues bits) { return HasAny(m_blade.defined, bits); };
  m_name.SetText(m_blade.name);
  m_name.SelectAllText();
  m_type.SetItems({CZR_String(Text::kCut), CZR_String(Text::kDraw)});
  m_type.SetCurSel(m_blade.type);
  m_offset.SetText(ShowLength(settings, BladeLength::Offset, !has(Offset), m_blade.offset, m_blade.offsetIndex));
  m_overcut.SetText(ShowLength(settings, BladeLength::Overcut, !has(Overcut), m_blade.overcut, m_blade.overcutIndex));
  for (CZR_Control* const control : {&m_offsetLabel, &m_offset}) control->Show(has(Offset | OffsetIndex));
  for (CZR_Control* const control : {&m_overcutLabel, &m_overcut}) control->Show(has(Overcut | OvercutIndex));
}

bool CZR_VyrnCutAddBladePreset4Dialog::UpdateDataFromControls() {
  const std::optional<CZR_String> name = ReadName(m_name);
  if (!name) return false;
  CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  CZR_VyrnBladePresetManager& blades = settings.GetBladePresets();
  const CZR_VyrnBladePreset* const taken = blades.FindUserByName(*name);
  if (taken && !MayReplace(*name)) return false;

  m_blade.name = taken ? taken->name : *name;
  m_blade.type = ToolKind(m_type.GetCurSel());
  if (taken && taken->type != m_blade.type) settings.DeleteBladePreset(m_blade.name);
  blades.DeletePreset(m_blade.name);
  blades.InsertUserPreset(m_blade);
  m_cutter.ChangeForGood([this](CZR_VyrnCutterSettings& its) {  // it is still in its holder
    for (long slot = 0; slot < its.GetToolCount(); ++slot) {
      CZR_VyrnCutterSettingsToolData& tool = its.GetTool(slot, m_blade.type);
      if (!tool.isBladeBuiltIn && tool.bladePreset == m_blade.name) tool.SetBladePreset(m_blade);
    }
  });
  ZR_SavePresets(m_cutter);
  return true;
}
