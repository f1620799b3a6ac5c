#include "geometry/bezier/CubicBezier.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "geometry/Boxes.h"
#include "geometry/bezier/PolynomialRoots.h"

namespace {

constexpr int kChords = 50;
constexpr double kRounding = 1e-9;  // what a crossing may lie beyond an end

// Lengths decide how many points a curve is flattened into: single precision keeps 5.9999999999 from being 5.
double ChordLength(Point a, Point b) { return std::sqrt(static_cast<float>(ZR_Dot(b - a, b - a))); }

// Where a coordinate of the curve turns back.
PolynomialRoots Extremes(double p0, double p1, double p2, double p3) {
  return ZR_SolvePolynomial(std::array{p1 - p0, 2 * (p0 - 2 * p1 + p2), 3 * (p1 - p2) + p3 - p0});
}

}  // namespace

bool CZR_CubicBezier::IsFlat(double tolerance) const {
  return ZR_DistanceToSegment(control1, start, end) <= tolerance &&
         ZR_DistanceToSegment(control2, start, end) <= tolerance;
}

double CZR_CubicBezier::GetLength() const {
  double length = 0;
  Point previous = start;
  for (int chord = 1; chord <= kChords; ++chord) {
    const Point next = PointAt(static_cast<double>(chord) / kChords);
    length += ChordLength(previous, next);
    previous = next;
  }
  return length;
}

std::optional<double> CZR_CubicBezier::ParamAtLength(double distance) const {
  double length = 0;
  Point previous = start;
  for (int chord = 1; chord <= kChords; ++chord) {
    const Point next = PointAt(static_cast<double>(chord) / kChords);
    const double step = ChordLength(previous, next);
    if (distance < length + step) return (chord - 1 + (distance - length) / step) / kChords;
    length += step;
    previous = next;
  }
  return std::nullopt;
}

CZR_DoubleRect CZR_CubicBezier::GetBounds() const {
  CZR_DoubleRect box = ZR_BoxBetween(start, end);
  if (box.Contains(control1) && box.Contains(control2)) return box;  // the box then contains the whole curve
  for (const auto axis : {&Point::x, &Point::y}) {
    for (const double t : Extremes(start.*axis, control1.*axis, control2.*axis, end.*axis)) {
      if (t > 0 && t < 1) box.Include(PointAt(t));
    }
  }
  return box;
}

std::vector<CurvePoint> CZR_CubicBezier::IntersectLine(Point a, Point b) const {
  std::vector<CurvePoint> crossings;
  const double length = ZR_Distance(a, b);
  if (length == 0) return crossings;
  const Point along = (b - a) * (1 / length);
  const auto distance = [&](Point point) { return ZR_Cross(along, point - a); };  // to the line
  const double d0 = distance(start), d1 = distance(control1), d2 = distance(control2), d3 = distance(end);
  // Along the curve, the distance changes as a polynomial does, and is 0 where the curve crosses the line.
  const std::array coefficients{d0, 3 * (d1 - d0), 3 * (d0 - 2 * d1 + d2), 3 * (d1 - d2) + d3 - d0};
  for (const double root : ZR_SolvePolynomial(coefficients)) {
    if (!(root >= -kRounding && root <= 1 + kRounding)) continue;
    const double t = std::clamp(root, 0., 1.);
    const Point point = PointAt(t);
    // Along the line, not in the box of its ends: that of a line almost level or upright is thinner than rounding.
    const double at = ZR_Dot(along, point - a);
    if (at >= -kRounding * length && at <= (1 + kRounding) * length) crossings.push_back({t, point});
  }
  return crossings;
}
