// Filters that smooth, or keep what smoothing takes away. Radii are pixels; depth and alpha stay.
#pragma once

#include "draw/Image.h"

CZR_Image ZR_GaussianBlur(CZR_Image image, double radius = 5);     // with triangular weights, by whole pixels
CZR_Image ZR_HighPass(const CZR_Image& image, double radius = 4);  // 128 where nothing changes
