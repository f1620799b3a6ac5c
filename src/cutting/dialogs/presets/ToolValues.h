// Edits a tool's values as the user does, and finds the preset that the tool then has.
#pragma once

#include "cutting/models/VyrnCutterSettings.h"

enum class BladeLength { Offset, Overcut };

// Some models offer a list of lengths instead of a number.
std::vector<CZR_String> ZR_ListBladeLengths(BladeLength length);
double ZR_GetBladeLengthAt(BladeLength length, std::int64_t index);  // millimetres; 0: there is no such entry
std::vector<CZR_String> ZR_ListQualities();

PresetValues ZR_GetOfferedValues(const ModelTraits& traits);  // shown by the model's controls

// Tools with a preset of the user's own take its present values. With a name: only the tools with that preset.
void ZR_FollowPresets(CZR_VyrnCutterSettings& settings, std::string_view name = {});

// False: the tool had that value already. A value that does not fit the tool's preset makes the preset the custom one.
class ToolEditor {
 public:
  using Tool = CZR_VyrnCutterSettingsToolData;

  ToolEditor(const CZR_VyrnCutterSettings& settings, Tool& tool) : m_settings(settings), m_tool(tool) {}

  bool SetValue(std::int64_t Tool::*value, PresetValues bit, std::int64_t to);
  bool SetBladeLength(BladeLength length, double stepsOrIndex);  // as the model has it
  bool SetBlade(const CZR_VyrnBladePreset& blade);

  CZR_VyrnCutMaterialPreset MakeMaterialPreset() const;  // of all that the model offers, under the present name
  CZR_VyrnBladePreset MakeBladePreset() const;           // of the blade's values

 private:
  bool PresetDefines(PresetValues bits) const { return HasAny(m_settings.GetMaterialPreset(m_tool).defined, bits); }

  const CZR_VyrnCutterSettings& m_settings;
  Tool& m_tool;
};
