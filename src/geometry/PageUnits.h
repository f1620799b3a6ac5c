// What the nodes of a page are measured in, and angles.
#pragma once

#include <numbers>

inline constexpr double kUnitsPerInch = 96;
inline constexpr double kUnitsPerPoint = kUnitsPerInch / 72, kPointsPerUnit = 72 / kUnitsPerInch;  // of type
inline constexpr double kDegree = std::numbers::pi / 180;                                          // in radians
