// The second step of tracing: a boundary's stairs become straight edges.
#pragma once

#include <span>
#include <vector>

#include "trace/core/Boundaries.h"

// The polygon with the fewest edges, and of those the closest. Each vertex lies within half a pixel, in x and in y, of
// one of the boundary's points.
std::vector<Point> ZR_FitPolygon(std::span<const PixelCorner> boundary);
