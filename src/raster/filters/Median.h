// Replaces each channel of a pixel by the median of the square around it, which removes specks and keeps edges.
#pragma once

#include "draw/Image.h"

CZR_Image ZR_Median(const CZR_Image& image, int radius = 2);  // beyond its edges, the last pixels go on
// Strength 0 to 100 means a radius of 1 to 10. Near the edges, the square moves inward; a picture
// smaller than it stays as it is.
CZR_Image ZR_MedianInside(const CZR_Image& image, int strength = 20);
