#include "geometry/fitting/LeastSquares.h"

#include <algorithm>
#include <cmath>

std::optional<CZR_CubicBezier> ZR_SolveControlPoints(std::span<const Point> run, std::span<const double> params) {
  constexpr double kSingular = 0.000001;
  const Point start = run.front(), end = run.back();
  double a = 0, b = 0, d = 0;
  Point g1, g2;
  for (std::size_t k = 1; k + 1 < run.size(); ++k) {
    const double u = params[k], v = 1 - u, b1 = 3 * u * v * v, b2 = 3 * u * u * v;
    const Point rest = run[k] - start * (v * v * v) - end * (u * u * u);
    a += b1 * b1;
    b += b1 * b2;
    d += b2 * b2;
    g1 = g1 + rest * b1;
    g2 = g2 + rest * b2;
  }
  const double determinant = a * d - b * b;
  if (!(std::abs(determinant) >= kSingular)) return std::nullopt;
  const double scale = 1 / determinant;
  return CZR_CubicBezier{start, (g1 * d - g2 * b) * scale, (g2 * a - g1 * b) * scale, end};
}

static double Refine(const CZR_CubicBezier& curve, Point point, double u) {
  const Point away = point - ZR_CurveValueAt(curve, u);
  const Point slope = curve.DerivativeAt(u) * (1. / 3);
  const Point bend =
      ZR_Lerp(curve.control2 - curve.control1 * 2 + curve.start, curve.end - curve.control2 * 2 + curve.control1, u);
  const double denominator = 18 * ZR_Dot(slope, slope) - 12 * ZR_Dot(away, bend);
  return std::abs(denominator) > 1e-7 ? u + 6 * ZR_Dot(away, slope) / denominator : u;
}

void ZR_RefineCurveParameters(const CZR_CubicBezier& curve, std::span<const Point> run, std::span<double> params) {
  for (std::size_t k = 1; k + 1 < run.size(); ++k)
    params[k] = std::max(params[k - 1], Refine(curve, run[k], params[k]));
}
