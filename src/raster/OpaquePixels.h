// Finds where a picture covers the paper.
#pragma once

#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObjectImage;

// Gives the outer corners of the first and last visible pixel of each row, in units: for a hull or a box, not a path.
// None: the whole picture is transparent.
std::vector<Point> ZR_GetOpaqueExtremes(const CZR_VyrnObjectImage& image);
