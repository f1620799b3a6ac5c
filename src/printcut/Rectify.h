// Photographs of mats and marks. They have 24 or 32 bits a pixel.
#pragma once

#include "cutting/marks/RegMarkCorrection.h"
#include "draw/Image.h"

inline constexpr double kScanResolution = 72;           // of what is rectified: pixels an inch
inline constexpr MarkRange kScannedMatSides{0.5, 100};  // inches

// The mat between its four corners in the photograph, as it is seen from straight above. Corners that were given the
// other way round mirror it. None: the size is out of range, or three of the corners lie on a line.
std::optional<CZR_Image> ZR_ScanCutRectify(const CZR_Image& scan, const Corners& pixels, Point inches);

// The pixel that looks most like the corner of a mark. None: the picture has one colour.
std::optional<Point> FindStrongestCorner(const CZR_Image& picture);
