// Where a picture covers the paper.
#pragma once

#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObjectImage;

// Points around all that can be seen of it: units. None: it is transparent.
std::vector<Point> ZR_GetOpaqueOutline(const CZR_VyrnObjectImage& image);
