// The mats of all makers of cutters, a row each.
#pragma once

#include "canvas/mat/VyrnMatStyle.h"

class CZR_VyrnCutter;

// The look of the cutter's mat; null: no cutter was chosen. The greys of the grid are percentages, from the settings.
CZR_VyrnMatStyle ZR_GetMatStyle(const CZR_VyrnCutter* cutter, long minorGrey, long majorGrey);
