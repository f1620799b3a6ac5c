// Finds the places of the stones.
#pragma once

#include "generators/stones/Settings.h"

// Gives the stones' centres, in the order in which they are placed. No two are nearer to each other than
// the pitch less 1.5 units.
std::vector<Point> ZR_LayStones(const CZR_VyrnObject& outline, const CZR_VyrnRhinestoneSettings& settings);
