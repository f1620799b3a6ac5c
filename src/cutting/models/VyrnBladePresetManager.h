// Blades and pens under a name.
#pragma once

#include "core/Flags.h"
#include "cutting/models/PresetList.h"

inline constexpr const char* kCustomPresetNames[] = {"< Custom Cut Preset >", "< Custom Draw Preset >"};  // by type

enum class BladeValues : unsigned {
  None = 0,
  Offset = 0x1,
  Overcut = 0x2,
  OffsetIndex = 0x4,  // places in the model's lists instead of steps
  OvercutIndex = 0x8,
  Automatic = 0x40,  // the cutter sets its depth; this is not saved
};

struct CZR_VyrnBladePreset {
  CZR_String name{};
  ToolKind type = ToolKind::Cut;
  BladeValues defined = BladeValues::None;
  std::int64_t offset = 0, offsetIndex = 0, overcut = 0, overcutIndex = 0;
  bool locked = true;  // built in, or custom
};

class CZR_VyrnBladePresetManager : public PresetList<CZR_VyrnBladePreset> {
 public:
  explicit CZR_VyrnBladePresetManager(BladeValues custom);  // what the custom entries define

  const CZR_VyrnBladePreset* InsertUserPreset(CZR_VyrnBladePreset preset) override;
  std::vector<const CZR_VyrnBladePreset*> List() const;  // built in, the custom cut entry, the user's
  const CZR_VyrnBladePreset* FindPreset(const CZR_VyrnBladePreset& like) const;  // by its type and what it defines
};
