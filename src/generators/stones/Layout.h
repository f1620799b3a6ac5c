// Where the stones go.
#pragma once

#include "generators/stones/Settings.h"

// Their centres, in the order in which they are placed. None is closer to another than the pitch less 1.5 units,
// nor lies on it.
std::vector<Point> ZR_LayStones(const CZR_VyrnObject& outline, const CZR_VyrnRhinestoneSettings& settings);
