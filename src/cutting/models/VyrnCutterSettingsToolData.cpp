#include "cutting/models/VyrnCutterSettingsToolData.h"

namespace {

using Tool = CZR_VyrnCutterSettingsToolData;
using Preset = CZR_VyrnCutMaterialPreset;
using enum PresetValues;

// A blade offset or an overcut, of a tool or of a preset: steps, or a place in the model's list.
template <class Number, class Index>
struct Length {
  Number& steps;
  Index& index;
};

// Copies the one that is defined; of both, the steps.
template <class Flags, class From, class To, class FromIndex, class ToIndex>
void CopyLength(Flags defined, Flags stepsBit, Flags indexBit, Length<From, FromIndex> from, Length<To, ToIndex> to) {
  if (HasAny(defined, stepsBit)) {
    to.steps = To(from.steps);
  } else if (HasAny(defined, indexBit)) {
    to.index = from.index;
  }
}

}  // namespace

void Tool::ApplyMaterialPreset(const Preset& preset) {
  materialPreset = preset.name;
  adjustedPreset = {};
  for (const ToolValue& value : kToolValues) {
    if (HasAny(preset.defined, value.bit)) this->*value.tool = preset.*value.preset;
  }
  CopyLength(preset.defined, BladeOffset, BladeOffsetIndex, Length{preset.bladeOffset, preset.bladeOffsetIndex},
             Length{bladeOffset, bladeOffsetIndex});
  CopyLength(preset.defined, Overcut, OvercutIndex, Length{preset.overcut, preset.overcutIndex},
             Length{overcut, overcutIndex});
}

void Tool::LeaveMaterialPreset() {
  const CZR_String before = std::exchange(materialPreset, kCustomPresetNames[holder]);
  if (before != materialPreset) adjustedPreset = before;
}

void Tool::StoreIntoMaterialPreset(Preset& preset) const {
  for (const ToolValue& value : kToolValues) {
    if (HasAny(preset.defined, value.bit)) preset.*value.preset = this->*value.tool;
  }
  CopyLength(preset.defined, BladeOffset, BladeOffsetIndex, Length{bladeOffset, bladeOffsetIndex},
             Length{preset.bladeOffset, preset.bladeOffsetIndex});
  CopyLength(preset.defined, Overcut, OvercutIndex, Length{overcut, overcutIndex},
             Length{preset.overcut, preset.overcutIndex});
}

void Tool::SetBladePreset(const CZR_VyrnBladePreset& blade) {
  bladePreset = blade.name;
  isBladeBuiltIn = blade.locked;
  holder = blade.type;
  CopyLength(blade.defined, BladeValues::Offset, BladeValues::OffsetIndex, Length{blade.offset, blade.offsetIndex},
             Length{bladeOffset, bladeOffsetIndex});
  CopyLength(blade.defined, BladeValues::Overcut, BladeValues::OvercutIndex, Length{blade.overcut, blade.overcutIndex},
             Length{overcut, overcutIndex});
  isAutomaticBlade = HasAny(blade.defined, BladeValues::Automatic);
}

void Tool::StoreIntoBladePreset(CZR_VyrnBladePreset& blade) const {
  blade.type = holder;
  CopyLength(blade.defined, BladeValues::Offset, BladeValues::OffsetIndex, Length{bladeOffset, bladeOffsetIndex},
             Length{blade.offset, blade.offsetIndex});
  CopyLength(blade.defined, BladeValues::Overcut, BladeValues::OvercutIndex, Length{overcut, overcutIndex},
             Length{blade.overcut, blade.overcutIndex});
}
