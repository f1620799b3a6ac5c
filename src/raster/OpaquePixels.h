// Finds where a picture covers the paper.
#pragma once

#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObjectImage;

// Gives points around all its visible pixels, in units. None: the whole picture is transparent.
std::vector<Point> ZR_GetOpaqueOutline(const CZR_VyrnObjectImage& image);
