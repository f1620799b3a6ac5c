// One curve through the ends of a run of points and near the others. Each point has a parameter from 0 to 1.
#pragma once

#include <optional>
#include <span>

#include "geometry/bezier/CubicBezier.h"

// Faster than PointAt, and less exact.
inline Point ZR_CurveValueAt(const CZR_CubicBezier& curve, double u) {
  const double v = 1 - u;
  return curve.start * (v * v * v) + curve.control1 * (3 * u * v * v) + curve.control2 * (3 * u * u * v) +
         curve.end * (u * u * u);
}

// Nothing: the points do not determine the controls.
std::optional<CZR_CubicBezier> ZR_SolveControlPoints(std::span<const Point> run, std::span<const double> params);
// Moves each parameter a step towards the place on the curve nearest to its point; they keep their order.
void ZR_RefineCurveParameters(const CZR_CubicBezier& curve, std::span<const Point> run, std::span<double> params);

// The ways from a curve's ends to its handles, of length 1. Nothing: any way.
struct HandleWays {
  std::optional<Point> leaving{}, arriving{};
};
// A curve that stays within the tolerance of a run, at its points and between them. `lengths`: from some point before
// the run to each of its points. Nothing: none was found.
std::optional<CZR_CubicBezier> ZR_FitCurve(std::span<const Point> run, std::span<const double> lengths,
                                           const HandleWays& ways, double tolerance);
