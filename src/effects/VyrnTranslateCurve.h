// Maps outlines by a function of the plane. They are divided into pieces so short that they bend smoothly. Units.
#pragma once

#include <functional>
#include <limits>

#include "geometry/Point.h"

class CZR_VyrnPathList;

using PointMap = std::function<Point(Point)>;
// What a map gives for a point at a pole, or beyond it.
inline constexpr Point kNoImage{std::numeric_limits<double>::quiet_NaN(), 0};

// Adds the mapped paths to `target`. False: a point has no image, or is far out before or after; or a path
// gets too long to be cut.
bool ZR_TranslatePaths(const CZR_VyrnPathList& source, const PointMap& map, CZR_VyrnPathList& target);
bool ZR_IsWithinReach(const CZR_DoubleRect& box);  // false: it has a number that is none, or is too far out
