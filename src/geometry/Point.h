// Points and boxes: 96 units an inch unless said, y grows downward.
#pragma once

#include <algorithm>

template <class T>
struct CZR_Point {
  T x{}, y{};

  friend constexpr CZR_Point operator+(CZR_Point a, CZR_Point b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr CZR_Point operator-(CZR_Point a, CZR_Point b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr CZR_Point operator*(CZR_Point a, T factor) { return {a.x * factor, a.y * factor}; }
  friend constexpr bool operator==(const CZR_Point&, const CZR_Point&) = default;
};
using Point = CZR_Point<double>;

struct CZR_DoubleRect {
  double left = 0, top = 0, right = 0, bottom = 0;

  constexpr double Width() const { return right - left; }
  constexpr double Height() const { return bottom - top; }
  constexpr Point Center() const { return {(left + right) / 2, (top + bottom) / 2}; }
  constexpr bool Contains(Point p) const { return p.x >= left && p.x <= right && p.y >= top && p.y <= bottom; }
  constexpr bool Contains(const CZR_DoubleRect& r) const {
    return r.left >= left && r.right <= right && r.top >= top && r.bottom <= bottom;
  }
  constexpr bool Overlaps(const CZR_DoubleRect& r) const {  // also by an edge
    return r.left <= right && r.right >= left && r.top <= bottom && r.bottom >= top;
  }
  constexpr void Include(const CZR_DoubleRect& r) {
    left = std::min(left, r.left);
    top = std::min(top, r.top);
    right = std::max(right, r.right);
    bottom = std::max(bottom, r.bottom);
  }
  constexpr void Include(Point p) { Include(CZR_DoubleRect{p.x, p.y, p.x, p.y}); }
  friend constexpr bool operator==(const CZR_DoubleRect&, const CZR_DoubleRect&) = default;
};

struct CZR_Rect {
  long left = 0, top = 0, right = 0, bottom = 0;

  constexpr long Width() const { return right - left; }
  constexpr long Height() const { return bottom - top; }
  constexpr operator CZR_DoubleRect() const {
    return {static_cast<double>(left), static_cast<double>(top), static_cast<double>(right),
            static_cast<double>(bottom)};
  }
  friend constexpr bool operator==(const CZR_Rect&, const CZR_Rect&) = default;
};
