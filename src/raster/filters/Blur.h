// Filters that smooth a picture, or keep only what smoothing removes. Radii are in pixels; depth and alpha stay.
#pragma once

#include "draw/Image.h"

CZR_Image ZR_GaussianBlur(CZR_Image image, double radius = 5);  // with triangular weights, and a whole number of pixels
CZR_Image ZR_HighPass(const CZR_Image& image, double radius = 4);  // 128 where the picture is even
