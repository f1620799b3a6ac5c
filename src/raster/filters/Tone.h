// Filters that look at one pixel at a time. They take pictures of any depth that are not premultiplied.
#pragma once

#include "draw/Image.h"
#include "raster/filters/Dither.h"

enum class GreyMethod : int { Average, Largest, Smallest, Desaturation, Luma, Red, Green, Blue };

void ZR_GetGreyRow(const CZR_Image& image, long y, GreyMethod method, std::uint8_t* greys);  // one byte a pixel

// These give 8 bits a pixel, and ignore alpha.
CZR_Image ZR_BlackWhite(const CZR_Image& image, int threshold, const Dither& dither = {});  // white above the threshold
// Gives the threshold that best divides the picture into a dark and a light part, each as even as possible.
int ZR_FindThreshold(const CZR_Image& image);
// Dithering is only for GreyMethod::Average.
CZR_Image ZR_Grayscale(const CZR_Image& image, GreyMethod method = GreyMethod::Average, int levels = 255,
                       const Dither& dither = {});
// Black where a pixel is like the colour (0x00BBGGRR), else white. The tolerance is their distance in steps of 255, of
// which green counts most and blue least, as they do for the eye: black and white are 170 apart.
CZR_Image ZR_ClosestColor(const CZR_Image& image, unsigned packed, int tolerance);

CZR_Image ZR_WithAlphaOf(const CZR_Image& original, CZR_Image greys);  // if the original has any

// In percent: brightness moves the pivot, contrast changes the distance from it. Depth and alpha stay.
CZR_Image ZR_Brightness(CZR_Image image, int brightness, int contrast, int pivot = 127);
