// The working values of one tool holder, for cutting or for drawing: a plain value.
#pragma once

#include "cutting/models/VyrnBladePresetManager.h"

struct CZR_VyrnCutterSettingsToolData {
  long slot = 0;
  ToolKind holder = ToolKind::Cut;
  // drawsFirst: before the blade cuts, a pen in its place draws what is set to be drawn. takesAllLines: the tool also
  // takes lines that are set for the other kind.
  bool drawsFirst = false;
  bool takesAllLines = false;
  bool promptsForBlade = false;

  double bladeOffset = 0, overcut = 0;                  // steps
  std::int64_t bladeOffsetIndex = 0, overcutIndex = 0;  // places in the lists that some models have
  std::int64_t speed = 0, moveSpeed = 0, plungeSpeed = 0, liftSpeed = 0;
  std::int64_t pressure = 0, secondPressure = 0;  // the second one scores
  std::int64_t multiCut = 1;                      // how often each path is cut
  std::int64_t quality = 0, bladeDepth = 1, startDepth = 0, endDepth = 0;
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
};
