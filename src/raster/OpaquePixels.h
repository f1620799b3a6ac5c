// Where a picture covers the paper.
#pragma once

#include <vector>

#include "raster/VyrnObjectImage.h"

// Points around all that can be seen of it: units. None: it is transparent.
std::vector<Point> ZR_GetOpaqueOutline(const CZR_VyrnObjectImage& image);
