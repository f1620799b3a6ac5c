// Lines that lie on each other, as drawings have them whose maker has put colour, light and shadow on one outline.
#pragma once

#include <span>
#include <vector>

#include "geometry/VyrnPath.h"

// For each path, whether one before it runs along the same line, wherever that begins, whichever way it goes, and
// whatever nodes it has. Farther apart than the distance, they are two lines.
std::vector<bool> ZR_FindRepeated(std::span<const CZR_VyrnPath* const> paths, double distance);
