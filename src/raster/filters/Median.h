// Each channel of a pixel becomes the median of the square around it: specks go, edges stay.
#pragma once

#include "draw/Image.h"

CZR_Image ZR_Median(const CZR_Image& image, int radius = 2);  // beyond its edges the picture goes on as it ends
// Strength 0 to 100: a radius of 1 to 10. Near the edges the square moves inward; a smaller picture stays as it is.
CZR_Image ZR_MedianInside(const CZR_Image& image, int strength = 20);
