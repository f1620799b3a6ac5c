// The windows in which a tool's values get a name.
#pragma once

#include "cutting/models/VyrnCutter.h"

void ZR_SavePresets(const CZR_VyrnCutter& cutter);  // the user is told where that fails

// The preset as the model has it then; null: cancelled. Of a material's, the user ticks which values it is to keep.
const CZR_VyrnCutMaterialPreset* ZR_AddPreset(CZR_VyrnCutter& cutter, CZR_VyrnCutMaterialPreset preset);
const CZR_VyrnBladePreset* ZR_AddPreset(CZR_VyrnCutter& cutter, CZR_VyrnBladePreset blade);
