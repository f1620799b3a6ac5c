// Filters that look at each pixel alone. They take pictures of any depth, whose colours are not premultiplied.
#pragma once

#include "draw/Image.h"
#include "raster/filters/Dither.h"

enum class GreyMethod : int { Average, Largest, Smallest, Desaturation, Luma, Red, Green, Blue };

void ZR_GetGreyRow(const CZR_Image& image, long y, GreyMethod method, std::uint8_t* greys);  // a byte a pixel

// These give 8 bits a pixel, whatever the alpha.
CZR_Image ZR_BlackWhite(const CZR_Image& image, int threshold, const Dither& dither = {});  // white above it
// For the above: what best parts the picture into a dark and a light half, each as even as can be.
int ZR_FindThreshold(const CZR_Image& image);
// Only the average is dithered.
CZR_Image ZR_Grayscale(const CZR_Image& image, GreyMethod method = GreyMethod::Average, int levels = 255,
                       const Dither& dither = {});
CZR_Image ZR_ClosestColor(const CZR_Image& image, unsigned packed, int tolerance);  // black what is near it, else white

CZR_Image ZR_WithAlphaOf(const CZR_Image& original, CZR_Image greys);  // as they are when it has none

// In percent: brightness of the pivot, contrast of the distance from it. Depth and alpha stay.
CZR_Image ZR_Brightness(CZR_Image image, int brightness, int contrast, int pivot = 127);
