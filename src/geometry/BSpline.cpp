#include "geometry/BSpline.h"

#include <array>
#include <cmath>

#include "geometry/Lines.h"

namespace {

constexpr int kHighestDegree = 25;

// The knots at which the pieces of the curve begin.
std::vector<std::size_t> FindSpans(const BSpline& spline) {
  const std::vector<double>& knots = spline.knots;
  const bool fits = spline.degree >= 1 && spline.degree <= kHighestDegree &&
                    knots.size() == spline.points.size() + spline.degree + 1 &&
                    std::ranges::all_of(knots, [](double knot) { return std::isfinite(knot); });
  if (!fits || !std::ranges::is_sorted(knots)) return {};
  std::vector<std::size_t> spans;
  for (std::size_t span = spline.degree; span < spline.points.size(); ++span) {
    if (knots[span] < knots[span + 1]) spans.push_back(span);
  }
  return spans;
}

// De Boor's scheme, but with a parameter for each of its levels, which count from 1. With one parameter in all of them
// it gives the curve's point there; with a mix of the span's two ends, a control point of the same curve as a cubic.
template <class Parameter>
Point Blossom(const BSpline& spline, std::size_t span, bool isWeighted, Parameter parameterOf) {
  const std::size_t degree = spline.degree, first = span - degree;
  std::array<Point, kHighestDegree + 1> points;
  std::array<double, kHighestDegree + 1> weights;
  for (std::size_t i = 0; i <= degree; ++i) {
    const bool hasWeight = isWeighted && first + i < spline.weights.size() && spline.weights[first + i] != 0;
    weights[i] = hasWeight ? spline.weights[first + i] : 1;
    points[i] = spline.points[first + i] * weights[i];
  }
  for (std::size_t level = 1; level <= degree; ++level) {
    for (std::size_t i = degree; i >= level; --i) {
      const double from = spline.knots[first + i], to = spline.knots[span + i + 1 - level];
      const double part = (parameterOf(level) - from) / (to - from);
      points[i] = ZR_Lerp(points[i - 1], points[i], part);
      weights[i] = std::lerp(weights[i - 1], weights[i], part);
    }
  }
  return points[degree] * (1 / weights[degree]);
}

}  // namespace

std::vector<Point> ZR_SampleSpline(const BSpline& spline, int stepsPerSpan) {
  std::vector<Point> samples;
  for (const std::size_t span : FindSpans(spline)) {
    for (int step = samples.empty() ? 0 : 1; step <= stepsPerSpan; ++step) {
      const double at = std::lerp(spline.knots[span], spline.knots[span + 1], double(step) / stepsPerSpan);
      samples.push_back(Blossom(spline, span, true, [at](std::size_t) { return at; }));
    }
  }
  return samples;
}

std::vector<Point> ZR_SplineToCubics(const BSpline& spline) {
  if (spline.degree != 3) return {};
  std::vector<Point> points;
  for (const std::size_t span : FindSpans(spline)) {
    for (std::size_t node = points.empty() ? 0 : 1; node <= 3; ++node) {
      // The curve's point number `node` is the blossom of so many ends of the span, and its start for the rest.
      const auto endOf = [&](std::size_t level) { return spline.knots[level <= node ? span + 1 : span]; };
      points.push_back(Blossom(spline, span, false, endOf));
    }
  }
  return points;
}
