// Cutting values under a name. Which one is chosen is each tool's own matter.
#pragma once

#include "cutting/models/PresetList.h"

enum class PresetMode { All, Cut, Draw };

// Defines speed, pressure and move speed; the other speeds and the second pressure follow from them.
CZR_VyrnCutMaterialPreset ZR_MakeMaterialPreset(std::string_view name, long speed, long pressure, ToolKind type);

class CZR_VyrnCutMaterialPresetManager : public PresetList<CZR_VyrnCutMaterialPreset> {
 public:
  using Preset = CZR_VyrnCutMaterialPreset;

  explicit CZR_VyrnCutMaterialPresetManager(PresetValues custom);  // what the custom entries define

  const Preset* InsertUserPreset(Preset preset) override;  // null: its name is that of a custom entry
  // Built in, the custom cut and draw entries, the user's. The mode does not hide the custom ones.
  std::vector<const Preset*> List(PresetMode mode = PresetMode::All) const;
  // Null: there is none.
  const Preset* FindByName(std::string_view name) const;
  const Preset* FindPreset(const Preset& like) const;  // what stands here for the preset of an object
};
