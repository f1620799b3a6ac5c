// Photographs of mats and marks. They have 24 or 32 bits a pixel.
#pragma once

#include "cutting/marks/RegMarkCorrection.h"
#include "draw/Image.h"

inline constexpr double kScanResolution = 72;           // of what is rectified: pixels an inch
inline constexpr MarkRange kScannedMatSides{0.5, 100};  // inches

// What lies between the corners, upright and of that size; crosswise corners mirror it. None: the size is out of range,
// or three of the corners lie on a line.
std::optional<CZR_Image> ZR_ScanCutRectify(const CZR_Image& scan, const Corners& pixels, Point inches);

std::optional<Point> FindStrongestCorner(const CZR_Image& picture);  // none: it is of one colour
