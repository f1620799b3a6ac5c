#include "cutting/models/VyrnCutterSettingsToolData.h"

namespace {

using Tool = CZR_VyrnCutterSettingsToolData;
using Preset = CZR_VyrnCutMaterialPreset;
using enum PresetValues;

// Blade offset and overcut are steps or places in a list; where both are defined, the steps count.
template <class Flags, class To, class From>
void CopyLength(Flags defined, Flags stepsBit, Flags indexBit, std::tuple<To&, std::int64_t&> to,
                std::pair<From, std::int64_t> from) {
  if (HasAny(defined, stepsBit)) {
    std::get<0>(to) = To(from.first);
  } else if (HasAny(defined, indexBit)) {
    std::get<1>(to) = from.second;
  }
}

}  // namespace

void Tool::ApplyMaterialPreset(const Preset& preset) {
  materialPreset = preset.name;
  adjustedPreset = {};
  for (const ToolValue& value : kToolValues) {
    if (HasAny(preset.defined, value.bit)) this->*value.tool = preset.*value.preset;
  }
  CopyLength(preset.defined, BladeOffset, BladeOffsetIndex, std::tie(bladeOffset, bladeOffsetIndex),
             std::pair(preset.bladeOffset, preset.bladeOffsetIndex));
  CopyLength(preset.defined, Overcut, OvercutIndex, std::tie(overcut, overcutIndex),
             std::pair(preset.overcut, preset.overcutIndex));
}

void Tool::LeaveMaterialPreset() {
  const CZR_String before = std::exchange(materialPreset, kCustomPresetNames[holder]);
  if (before != materialPreset) adjustedPreset = before;
}

void Tool::StoreIntoMaterialPreset(Preset& preset) const {
  for (const ToolValue& value : kToolValues) {
    if (HasAny(preset.defined, value.bit)) preset.*value.preset = this->*value.tool;
  }
  CopyLength(preset.defined, BladeOffset, BladeOffsetIndex, std::tie(preset.bladeOffset, preset.bladeOffsetIndex),
             std::pair(bladeOffset, bladeOffsetIndex));
  CopyLength(preset.defined, Overcut, OvercutIndex, std::tie(preset.overcut, preset.overcutIndex),
             std::pair(overcut, overcutIndex));
}

void Tool::SetBladePreset(const CZR_VyrnBladePreset& blade) {
  bladePreset = blade.name;
  isBladeBuiltIn = blade.locked;
  holder = blade.type;
  CopyLength(blade.defined, BladeValues::Offset, BladeValues::OffsetIndex, std::tie(bladeOffset, bladeOffsetIndex),
             std::pair(blade.offset, blade.offsetIndex));
  CopyLength(blade.defined, BladeValues::Overcut, BladeValues::OvercutIndex, std::tie(overcut, overcutIndex),
             std::pair(blade.overcut, blade.overcutIndex));
  isAutomaticBlade = HasAny(blade.defined, BladeValues::Automatic);
}

void Tool::StoreIntoBladePreset(CZR_VyrnBladePreset& blade) const {
  blade.type = holder;
  CopyLength(blade.defined, BladeValues::Offset, BladeValues::OffsetIndex, std::tie(blade.offset, blade.offsetIndex),
             std::pair(bladeOffset, bladeOffsetIndex));
  CopyLength(blade.defined, BladeValues::Overcut, BladeValues::OvercutIndex,
             std::tie(blade.overcut, blade.overcutIndex), std::pair(overcut, overcutIndex));
}
