// The working values of one tool holder, for cutting or for drawing: a plain value; and the table of those values.
#pragma once

#include <algorithm>

#include "cutting/models/CutterModel.h"

struct CZR_VyrnCutterSettingsToolData {
  long slot = 0;
  ToolKind holder = ToolKind::Cut;
  // drawsFirst: before the blade cuts, a pen in its place draws what is set to be drawn. takesAllLines: the tool also
  // takes lines that are set for the other kind.
  bool drawsFirst = false;
  bool takesAllLines = false;
  bool promptsForBlade = false;  // before each job, the user is asked to put the blade in

  double bladeOffset = 0, overcut = 0;                  // steps
  std::int64_t bladeOffsetIndex = 0, overcutIndex = 0;  // places in the lists that some models have
  // A member for each line of that file: pressure, speed, multiCut (the passes) and so on.
#define VALUE(name, member, bit, fresh, ...) std::int64_t member = fresh;
#include "document/cut/ToolValues.inc"
  bool isAutomaticBlade = false;

  // The presets that these values came from; the settings find them.
  CZR_String materialPreset{}, bladePreset{};
  CZR_String adjustedPreset{};  // what materialPreset was until a value was changed, or that preset was missing
  bool isBladeBuiltIn = true;

  bool Draws() const { return holder == ToolKind::Draw; }
  void DrawThenCut() { drawsFirst = true, takesAllLines = promptsForBlade = false; }

  // Each goes by what the preset defines. The settings' SetMaterialPreset also chooses the preset's blade.
  void ApplyMaterialPreset(const CZR_VyrnCutMaterialPreset& preset);
  void LeaveMaterialPreset();
  void StoreIntoMaterialPreset(CZR_VyrnCutMaterialPreset& preset) const;
  void SetBladePreset(const CZR_VyrnBladePreset& blade);
  void StoreIntoBladePreset(CZR_VyrnBladePreset& blade) const;
  friend bool operator==(const CZR_VyrnCutterSettingsToolData&, const CZR_VyrnCutterSettingsToolData&) = default;
};

// A row of document/cut/ToolValues.inc.
struct ToolValue {
  PresetValues bit;
  std::int64_t CZR_VyrnCutMaterialPreset::*preset;
  std::int64_t CZR_VyrnCutterSettingsToolData::*tool;
  const char* inPresets;
  int placeInPresets;
  const char* inCutter;
  int placeInCutter;
  ToolRange range;
  ModelFlags flag;
  ModelFlags2 flag2;
};

inline constexpr auto kToolValues = [] {
  using enum ToolRange;
  using enum ModelFlags;
  using enum ModelFlags2;
  return std::to_array<ToolValue>({
#define VALUE(name, member, bit, fresh, project, ...) \
  {PresetValues::name, &CZR_VyrnCutMaterialPreset::member, &CZR_VyrnCutterSettingsToolData::member, __VA_ARGS__},
#include "document/cut/ToolValues.inc"
  });
}();

template <int ToolValue::*kPlace>  // in the order of that file
inline constexpr auto kToolValuesBy = [](auto values) {
  std::ranges::sort(values, {}, kPlace);
  return values;
}(kToolValues);
