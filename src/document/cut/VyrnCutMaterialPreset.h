// Cutting values for a material, under a name. Objects share presets, so nobody edits one in place.
#pragma once

#include <cstdint>

#include "core/Flags.h"
#include "core/text/String.h"

// The optional values that a preset sets.
enum class PresetValues : unsigned {
  None = 0,
  Blade = 0x4,
  BladeOffset = 0x8,
  BladeOffsetIndex = 0x10,
  Overcut = 0x20,
  OvercutIndex = 0x40,
  Abt = 0x200,
  Crs = 0x8000,
#define VALUE(name, member, bit, ...) name = bit,
#include "document/cut/ToolValues.inc"
};

struct CZR_VyrnCutMaterialPreset {
  enum Kind : int { Cut, Draw };  // what its tool does; lists have one place for each

  CZR_String name{};
  Kind type = Cut;
#define VALUE(name, member, bit, fresh, ...) std::int64_t member = fresh;
#include "document/cut/ToolValues.inc"
  CZR_String blade{};       // the name of its blade preset
  bool bladeLocked = true;  // that one is built into the program
  // In steps of the cutter. The indices are places in the lists that some models have in place of lengths.
  std::int64_t bladeOffset = 0, bladeOffsetIndex = 0;
  std::int64_t overcut = 0, overcutIndex = 0;
  bool crs = false, abt = false;              // kept for the files that have them: no cutter is told
  PresetValues defined = PresetValues::None;  // which of the values it sets
  bool locked = true;                         // built into the program
  bool custom = false;

  // True: the values were set for the objects that have this preset. Any other preset only names one of the cutter's.
  bool HasOwnValues() const { return custom && !locked; }
  bool IsSame(const CZR_VyrnCutMaterialPreset& other) const {
    return HasOwnValues() || other.HasOwnValues() ? *this == other : type == other.type && name == other.name;
  }
  friend bool operator==(const CZR_VyrnCutMaterialPreset&, const CZR_VyrnCutMaterialPreset&) = default;
};
using ToolKind = CZR_VyrnCutMaterialPreset::Kind;
