#include "cutting/dialogs/presets/ToolValues.h"

#include <cmath>

#include "core/text/Numbers.h"

namespace {

using enum PresetValues;

constexpr const char* kOffsets[] = {"0.0 (None)", "0.175", "0.25", "0.275", "0.3", "0.5", "0.75", "1.0"};
constexpr const char* kOvercuts[] = {"0.0 (None)", "0.25", "0.50", "0.75", "1.0",  "1.25", "1.50",
                                     "1.75",       "2.0",  "2.25", "2.50", "2.75", "3.0"};

constexpr std::pair<ModelFlags, PresetValues> kOfBlades[] = {{ModelFlags::BladeList, Blade},
                                                             {ModelFlags::BladeOffsetBox, BladeOffset},
                                                             {ModelFlags::OvercutBox, Overcut},
                                                             {ModelFlags::BladeOffsetList, BladeOffsetIndex},
                                                             {ModelFlags::OvercutList, OvercutIndex}};

}  // namespace

std::vector<CZR_String> ZR_ListBladeLengths(BladeLength length) {
  if (length == BladeLength::Offset) return {std::begin(kOffsets), std::end(kOffsets)};
  return {std::begin(kOvercuts), std::end(kOvercuts)};
}

double ZR_GetBladeLengthAt(BladeLength length, std::int64_t index) {
  const std::vector<CZR_String> texts = ZR_ListBladeLengths(length);
  return index >= 0 && index < std::ssize(texts) ? ZR_StringToDouble(texts[std::size_t(index)]) : 0;
}

std::vector<CZR_String> ZR_ListQualities() { return {"Fine", "Draft"}; }

// Where a model has both a box and a list for a blade's offset, or for the overcut, the box counts.
PresetValues ZR_GetOfferedValues(const ModelTraits& traits) {
  PresetValues values = None;
  for (const auto& [flag, bit] : kOfBlades) values |= HasAny(traits.flags, flag) ? bit : None;
  for (const ToolValue& value : kToolValues) values |= traits.Shows(value) ? value.bit : None;
  if (HasAny(values, BladeOffset)) values &= ~BladeOffsetIndex;
  if (HasAny(values, Overcut)) values &= ~OvercutIndex;
  return values;
}

void ZR_FollowPresets(CZR_VyrnCutterSettings& settings, std::string_view name) {
  for (long slot = 0; slot < settings.GetToolCount(); ++slot) {
    for (const ToolKind kind : {ToolKind::Cut, ToolKind::Draw}) {
      CZR_VyrnCutterSettingsToolData& tool = settings.GetTool(slot, kind);
      const CZR_VyrnCutMaterialPreset& preset = settings.GetMaterialPreset(tool);
      const bool isMeant = name.empty() || preset.name == name;
      if (isMeant && !preset.locked && !preset.custom && preset.type == kind) settings.SetMaterialPreset(tool, preset);
    }
  }
}

bool ToolEditor::SetValue(std::int64_t Tool::*value, PresetValues bit, std::int64_t to) {
  if (std::exchange(m_tool.*value, to) == to) return false;
  if (bit == Speed && !HasAny(ZR_GetOfferedValues(m_settings.GetTraits()), MoveSpeed)) m_tool.moveSpeed = to;
  if (PresetDefines(bit) || HasAny(bit, Speed | MoveSpeed | Pressure | SecondPressure)) m_tool.LeaveMaterialPreset();
  return true;
}

bool ToolEditor::SetBladeLength(BladeLength length, double stepsOrIndex) {
  const bool isOffset = length == BladeLength::Offset;
  if (HasAny(ZR_GetOfferedValues(m_settings.GetTraits()), isOffset ? BladeOffset : Overcut)) {
    double& steps = isOffset ? m_tool.bladeOffset : m_tool.overcut;
    if (std::round(steps) == std::round(stepsOrIndex)) return false;
    steps = std::round(stepsOrIndex);
  } else {
    const auto index = std::int64_t(stepsOrIndex);
    if (std::exchange(isOffset ? m_tool.bladeOffsetIndex : m_tool.overcutIndex, index) == index) return false;
  }
  // The tool has the preset with these lengths from now on or, if there is none, the custom one.
  CZR_VyrnBladePreset like = MakeBladePreset();
  like.name = kCustomPresetNames[m_tool.holder];
  like.locked = true;  // as the custom preset is, which nobody can delete
  const CZR_VyrnBladePreset* const same = m_settings.GetBladePresets().FindPreset(like);
  m_tool.SetBladePreset(same ? *same : like);
  if (PresetDefines(Blade | (isOffset ? BladeOffset | BladeOffsetIndex : Overcut | OvercutIndex)))
    m_tool.LeaveMaterialPreset();
  return true;
}

bool ToolEditor::SetBlade(const CZR_VyrnBladePreset& blade) {
  if (&blade == &m_settings.GetBladePreset(m_tool)) return false;
  const CZR_VyrnCutMaterialPreset& preset = m_settings.GetMaterialPreset(m_tool);
  m_tool.SetBladePreset(blade);
  const bool hasOtherOffset = PresetDefines(BladeOffset) && double(preset.bladeOffset) != m_tool.bladeOffset;
  if (hasOtherOffset || (PresetDefines(Blade) && preset.blade != blade.name)) m_tool.LeaveMaterialPreset();
  return true;
}

CZR_VyrnCutMaterialPreset ToolEditor::MakeMaterialPreset() const {
  CZR_VyrnCutMaterialPreset preset{.name = m_settings.GetMaterialPreset(m_tool).name,
                                   .type = m_tool.holder,
                                   .blade = m_tool.bladePreset,
                                   .bladeLocked = m_tool.isBladeBuiltIn,
                                   .defined = ZR_GetOfferedValues(m_settings.GetTraits())};
  m_tool.StoreIntoMaterialPreset(preset);
  if (preset.blade == kCustomPresetNames[m_tool.holder]) preset.defined &= ~Blade;
  return preset;
}

CZR_VyrnBladePreset ToolEditor::MakeBladePreset() const {
  constexpr std::pair<PresetValues, BladeValues> kLengths[] = {{BladeOffset, BladeValues::Offset},
                                                               {BladeOffsetIndex, BladeValues::OffsetIndex},
                                                               {Overcut, BladeValues::Overcut},
                                                               {OvercutIndex, BladeValues::OvercutIndex}};
  CZR_VyrnBladePreset blade{.name = m_settings.GetBladePreset(m_tool).name, .locked = false};
  for (const auto& [offered, bit] : kLengths) {
    if (HasAny(ZR_GetOfferedValues(m_settings.GetTraits()), offered)) blade.defined |= bit;
  }
  m_tool.StoreIntoBladePreset(blade);
  return blade;
}
