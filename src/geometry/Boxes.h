// Boxes from two points, and from one unit into another.
#pragma once

#include "geometry/Point.h"

constexpr CZR_DoubleRect ZR_BoxBetween(Point a, Point b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}
constexpr CZR_DoubleRect ZR_BoxAround(Point center, double reach) {
  return {center.x - reach, center.y - reach, center.x + reach, center.y + reach};
}
constexpr CZR_DoubleRect ZR_ScaledBox(const CZR_DoubleRect& box, double factor) {
  return {box.left * factor, box.top * factor, box.right * factor, box.bottom * factor};
}
