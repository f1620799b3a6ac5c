// One cubic curve: its points, length, box, pieces and crossings.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "geometry/Lines.h"
#include "geometry/Point.h"

struct CurvePoint {
  double t = 0;  // 0 at the start, 1 at the end
  Point point{};
};

struct CZR_CubicBezier {
  Point start{}, control1{}, control2{}, end{};

  static constexpr CZR_CubicBezier FromQuadratic(Point start, Point control, Point end) {
    return {start, ZR_Lerp(start, control, 2. / 3), ZR_Lerp(end, control, 2. / 3), end};
  }
  constexpr CZR_CubicBezier Reversed() const { return {end, control2, control1, start}; }

  constexpr bool HasRetractedHandles() const { return control1 == start && control2 == end; }
  bool IsFlat(double tolerance) const;  // both controls are that close to the straight line from start to end

  constexpr Point PointAt(double t) const { return t == 1 ? end : Split(t).first.end; }
  constexpr Point DerivativeAt(double t) const {
    const double s = 1 - t;
    return ((control1 - start) * (s * s) + (control2 - control1) * (2 * s * t) + (end - control2) * (t * t)) * 3;
  }

  // Over 50 chords.
  double GetLength() const;
  std::optional<double> ParamAtLength(double distance) const;  // from the start; nothing beyond the end

  constexpr std::pair<CZR_CubicBezier, CZR_CubicBezier> Split(double t) const {
    const Point a = ZR_Lerp(start, control1, t), b = ZR_Lerp(control1, control2, t), c = ZR_Lerp(control2, end, t);
    const Point ab = ZR_Lerp(a, b, t), bc = ZR_Lerp(b, c, t), middle = ZR_Lerp(ab, bc, t);
    return {{start, a, ab, middle}, {middle, bc, c, end}};
  }
  constexpr CZR_CubicBezier Piece(double from, double to) const {  // 0 <= from < to <= 1
    return (to < 1 ? Split(to).first : *this).Split(from / to).second;
  }

  CZR_DoubleRect GetBounds() const;  // exact

  std::vector<CurvePoint> IntersectLine(Point a, Point b) const;  // with the segment; in no order
  CurvePoint NearestPoint(Point point) const;
  // One step from t towards the curve point nearest to that point; may leave [0, 1].
  double NewtonNearestStep(Point point, double t) const;

  friend constexpr bool operator==(const CZR_CubicBezier&, const CZR_CubicBezier&) = default;
};
