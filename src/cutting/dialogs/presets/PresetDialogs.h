// The windows in which a tool's values get a name.
#pragma once

#include "cutting/models/VyrnCutter.h"

void ZR_SavePresets(const CZR_VyrnCutter& cutter);  // the user is told where that fails

// The new preset, which the model keeps; null: cancelled. For a material the user ticks which values belong to it.
const CZR_VyrnCutMaterialPreset* ZR_AddPreset(CZR_VyrnCutter& cutter, CZR_VyrnCutMaterialPreset preset);
const CZR_VyrnBladePreset* ZR_AddPreset(CZR_VyrnCutter& cutter, CZR_VyrnBladePreset blade);
