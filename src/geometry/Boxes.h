// Boxes from points and from other boxes.
#pragma once

#include <functional>
#include <ranges>

#include "geometry/Matrix.h"

constexpr CZR_DoubleRect ZR_BoxBetween(Point a, Point b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}
constexpr CZR_DoubleRect ZR_BoxAround(Point center, double reach) {
  return {center.x - reach, center.y - reach, center.x + reach, center.y + reach};
}
constexpr CZR_DoubleRect ZR_ScaledBox(const CZR_DoubleRect& box, double factor) {
  return {box.left * factor, box.top * factor, box.right * factor, box.bottom * factor};
}
constexpr CZR_DoubleRect ZR_MovedBox(const CZR_DoubleRect& box, Point by) {
  return {box.left + by.x, box.top + by.y, box.right + by.x, box.bottom + by.y};
}
constexpr CZR_DoubleRect ZR_Inset(const CZR_DoubleRect& box, double by) {  // a negative amount grows it
  return {box.left + by, box.top + by, box.right - by, box.bottom - by};
}

// The box around the places where the corners of another one go.
constexpr CZR_DoubleRect ZR_MapBox(const CZR_Matrix& matrix, const CZR_DoubleRect& box) {
  CZR_DoubleRect mapped =
      ZR_BoxBetween(matrix.TransformPoint({box.left, box.top}), matrix.TransformPoint({box.right, box.bottom}));
  mapped.Include(matrix.TransformPoint({box.right, box.top}));
  mapped.Include(matrix.TransformPoint({box.left, box.bottom}));
  return mapped;
}

// What two boxes have in common. If they lie apart, it has a negative width or height.
template <class Rect>
constexpr Rect ZR_Intersect(const Rect& a, const Rect& b) {
  return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

// Around the boxes of all the items; of none, all zeros.
constexpr CZR_DoubleRect ZR_UniteBoxes(const auto& items, auto boxOf) {
  CZR_DoubleRect all = std::ranges::empty(items) ? CZR_DoubleRect{} : std::invoke(boxOf, *std::ranges::begin(items));
  for (const auto& item : items) all.Include(std::invoke(boxOf, item));
  return all;
}

constexpr Point ZR_NearestInBox(Point at, const CZR_DoubleRect& box) {
  return {std::clamp(at.x, box.left, box.right), std::clamp(at.y, box.top, box.bottom)};
}
