// The second step of tracing: replaces the stairs of a boundary by straight edges.
#pragma once

#include <span>
#include <vector>

#include "trace/core/Boundaries.h"

// Gives the polygon with the fewest edges, and of such polygons the closest. Each vertex lies within half a pixel, in x
// and in y, of a point of the boundary.
std::vector<Point> ZR_FitPolygon(std::span<const PixelCorner> boundary);
