// Finds where a picture covers the paper.
#pragma once

#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnObjectImage;

// Gives the outer corners of the first and last visible pixel of each row, in units: for a hull or a box, not a path.
// None: the whole picture is transparent.
std::vector<Point> ZR_GetOpaqueExtremes(const CZR_VyrnObjectImage& image);

// Makes a box (units) so large that the pictures in an object without transparent places are in it. A print-and-cut
// group is only as large as its cut line, but its picture hides what lies under its margin.
void ZR_IncludeOpaquePictures(CZR_DoubleRect& box, const CZR_VyrnObject& object);
