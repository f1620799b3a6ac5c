// Outlines through a mapping of the plane, in pieces so short that it bends them smoothly. 96 units an inch.
#pragma once

#include <functional>
#include <limits>

#include "geometry/Point.h"

class CZR_VyrnPathList;

using PointMap = std::function<Point(Point)>;
// What a map gives at a pole and beyond.
inline constexpr Point kNoImage{std::numeric_limits<double>::quiet_NaN(), 0};

// Appends. False: a point has no image, or lies far out before or after, or a path gets longer than anybody could cut.
bool ZR_TranslatePaths(const CZR_VyrnPathList& source, const PointMap& map, CZR_VyrnPathList& target);
bool ZR_IsWithinReach(const CZR_DoubleRect& box);  // it is numbers, and not that far out
