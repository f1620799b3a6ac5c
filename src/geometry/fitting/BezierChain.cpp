#include "geometry/fitting/BezierChain.h"

#include <vector>

#include "geometry/bezier/CubicBezier.h"

namespace {

constexpr int kRefinements = 4;

using Points = std::span<const Point>;

struct Range {
  std::size_t first, last;
  Point startTangent, endTangent;  // of length 1, into the range; zero where positions coincide
};

Point WithLength(Point vector, double length) {
  const double old = ZR_Length(vector);
  return old > 0 ? vector * (length / old) : vector;
}

// Each point's share of the way along all; empty when all lie on one place.
std::vector<double> ChordLengthParams(Points points) {
  std::vector<double> params(points.size());
  for (std::size_t i = 1; i < points.size(); ++i) params[i] = params[i - 1] + ZR_Distance(points[i - 1], points[i]);
  const double total = params.back();
  if (!(total > 0)) return {};
  for (double& param : params) param /= total;
  return params;
}

// The lengths of the handles along the tangents, by least squares.
CZR_CubicBezier FitHandleLengths(Points points, const std::vector<double>& params, const Range& range) {
  const Point start = points.front(), end = points.back();
  double c11 = 0, c12 = 0, c22 = 0, x1 = 0, x2 = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const double u = params[i], v = 1 - u, b1 = 3 * u * v * v, b2 = 3 * u * u * v;
    const Point a1 = range.startTangent * b1, a2 = range.endTangent * b2;
    const Point rest = points[i] - start * (v * v * v + b1) - end * (u * u * u + b2);
    c11 += ZR_Dot(a1, a1);
    c12 += ZR_Dot(a1, a2);
    c22 += ZR_Dot(a2, a2);
    x1 += ZR_Dot(a1, rest);
    x2 += ZR_Dot(a2, rest);
  }
  const double determinant = c11 * c22 - c12 * c12, chord = ZR_Distance(start, end);
  double length1 = determinant == 0 ? 0 : (x1 * c22 - x2 * c12) / determinant;
  double length2 = determinant == 0 ? 0 : (c11 * x2 - c12 * x1) / determinant;
  if (!(length1 >= 1e-6 * chord && length2 >= 1e-6 * chord)) length1 = length2 = chord / 3;
  return {start, start + range.startTangent * length1, end + range.endTangent * length2, end};
}

struct Worst {
  double error = 0;  // squared
  std::size_t index;
};

Worst FindWorst(Points points, const std::vector<double>& params, const CZR_CubicBezier& curve) {
  Worst worst{0, points.size() / 2};
  for (std::size_t i = 1; i + 1 < points.size(); ++i) {
    const Point away = curve.PointAt(params[i]) - points[i];
    const double error = ZR_Dot(away, away);
    if (error >= worst.error) worst = {error, i};
  }
  return worst;
}

// The curve of a range, or where to split it.
struct Fit {
  bool isGood = false;
  CZR_CubicBezier curve{};
  std::size_t split = 0;
};

Fit FitRange(Points points, const Range& range, double tolerance) {
  auto params = ChordLengthParams(points);
  if (params.empty()) return {true, {points.front(), points.front(), points.back(), points.back()}};
  if (points.size() == 2) {
    const double third = ZR_Distance(points[0], points[1]) / 3;
    return {true, {points[0], points[0] + range.startTangent * third, points[1] + range.endTangent * third, points[1]}};
  }
  auto curve = FitHandleLengths(points, params, range);
  auto worst = FindWorst(points, params, curve);
  // A curve that is not far off becomes better when each position moves to the nearest place on it.
  const int rounds = worst.error < tolerance * tolerance ? kRefinements : 0;
  for (int round = 0; round < rounds && !(worst.error < tolerance); ++round) {
    for (std::size_t i = 0; i < points.size(); ++i) params[i] = curve.NewtonNearestStep(points[i], params[i]);
    curve = FitHandleLengths(points, params, range);
    worst = FindWorst(points, params, curve);
  }
  return {worst.error < tolerance, curve, worst.index};
}

}  // namespace

std::unique_ptr<CZR_VyrnPath> ZR_FitBezierChain(Points points, double tolerance) {
  if (points.empty()) return nullptr;
  auto path = std::make_unique<CZR_VyrnPath>();
  path->MoveTo(points[0].x, points[0].y);
  if (points.size() == 1) return path;

  const std::size_t last = points.size() - 1;
  std::vector<Range> open{
      {0, last, WithLength(points[1] - points[0], 1), WithLength(points[last - 1] - points[last], 1)}};
  while (!open.empty()) {  // the next one along the stroke is at the back
    const Range range = open.back();
    open.pop_back();
    const auto [isGood, curve, split] =
        FitRange(points.subspan(range.first, range.last - range.first + 1), range, tolerance);
    if (isGood) {
      path->CurveTo(curve.control1.x, curve.control1.y, curve.control2.x, curve.control2.y, curve.end.x, curve.end.y);
      continue;
    }
    const std::size_t at = range.first + split;
    const Point back = WithLength(points[at - 1] - points[at + 1], 1);
    open.push_back({at, range.last, back * -1, range.endTangent});
    open.push_back({range.first, at, range.startTangent, back});
  }
  return path;
}
