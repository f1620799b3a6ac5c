// The window in which objects get a material preset, or values of their own. The cutter's tools stay as they are.
#pragma once

#include "cutting/models/VyrnCutter.h"

class CZR_VyrnWorkspaceUI;

// It opens with the values with which the tool in that slot (from 0) cuts objects of the preset `start`. Gives one of
// the cutter's presets if its values are the chosen ones, else a preset that HasOwnValues. None: cancelled.
std::optional<CZR_VyrnCutMaterialPreset> ZR_EditPreset(CZR_VyrnCutter& cutter, long tool,
                                                       const CZR_VyrnCutMaterialPreset& start);

void ZR_EditPresetOfSelection(CZR_VyrnWorkspaceUI& workspace);  // one undo step
