// The straight line that comes closest to measured points.
#pragma once

#include <span>
#include <vector>

#include "geometry/Point.h"

// The line's y at the x of each point, by least squares; the points' own y where all have one x.
std::vector<double> ZR_FitLine(std::span<const Point> points);
