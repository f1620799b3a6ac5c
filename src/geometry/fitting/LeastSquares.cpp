#include "geometry/fitting/LeastSquares.h"

#include <algorithm>
#include <cmath>
#include <vector>

std::optional<CZR_CubicBezier> ZR_SolveControlPoints(std::span<const Point> run, std::span<const double> params) {
  constexpr double kSingular = 0.000001;
  const Point start = run.front(), end = run.back();
  // The controls are the solution of a c1 + b c2 = g1 and b c1 + d c2 = g2.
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

// A handle that would point backwards, or reach beyond the run, says that there is no such curve: it would swing far
// out.
static CZR_CubicBezier SolveHandleLengths(std::span<const Point> run, std::span<const double> params, Point leaving,
                                          Point arriving, double longest) {
  const Point start = run.front(), end = run.back();
  double c11 = 0, c12 = 0, c22 = 0, x1 = 0, x2 = 0;
  for (std::size_t i = 0; i < run.size(); ++i) {
    const double u = params[i], v = 1 - u, b1 = 3 * u * v * v, b2 = 3 * u * u * v;
    const Point a1 = leaving * b1, a2 = arriving * b2;
    const Point rest = run[i] - start * (v * v * v + b1) - end * (u * u * u + b2);
    c11 += ZR_Dot(a1, a1);
    c12 += ZR_Dot(a1, a2);
    c22 += ZR_Dot(a2, a2);
    x1 += ZR_Dot(a1, rest);
    x2 += ZR_Dot(a2, rest);
  }
  const double determinant = c11 * c22 - c12 * c12;
  double length1 = (x1 * c22 - x2 * c12) / determinant, length2 = (c11 * x2 - c12 * x1) / determinant;
  const auto isSound = [longest](double length) { return length >= 0 && length <= longest; };
  if (!isSound(length1) || !isSound(length2)) length1 = length2 = ZR_Distance(start, end) / 3;
  return {start, start + leaving * length1, end + arriving * length2, end};
}

// The farthest that a curve is from its points, or from the middles between them.
static double GetDistance(const CZR_CubicBezier& curve, std::span<const Point> run, std::span<const double> params) {
  double most = 0;
  for (std::size_t i = 1; i < run.size(); ++i) {
    const Point own = ZR_CurveValueAt(curve, params[i]) - run[i];
    const Point between = ZR_CurveValueAt(curve, (params[i - 1] + params[i]) / 2) - ZR_MidPoint(run[i - 1], run[i]);
    most = std::max({most, ZR_Dot(own, own), ZR_Dot(between, between)});
  }
  return std::sqrt(most);
}

std::optional<CZR_CubicBezier> ZR_FitCurve(std::span<const Point> run, std::span<const double> lengths,
                                           const HandleWays& ways, double tolerance) {
  constexpr int kRefinements = 4;
  constexpr double kHopeless = 4;  // tolerances
  const double length = lengths.back() - lengths.front();
  std::vector<double> params;
  for (const double each : lengths) params.push_back((each - lengths.front()) / length);
  const auto towards = [](Point from, Point to) {
    const double distance = ZR_Distance(from, to);
    return distance > 0 ? (to - from) * (1 / distance) : Point{};
  };
  for (int round = 0;; ++round) {
    const auto freest = ZR_SolveControlPoints(run, params);
    const Point leaving = ways.leaving.value_or(towards(run.front(), freest ? freest->control1 : run[1]));
    const Point arriving = ways.arriving.value_or(towards(run.back(), freest ? freest->control2 : run.end()[-2]));
    const CZR_CubicBezier curve = SolveHandleLengths(run, params, leaving, arriving, length);
    const double distance = GetDistance(curve, run, params);
    if (distance < tolerance) return curve;
    if (round == kRefinements || !(distance < kHopeless * tolerance)) return std::nullopt;
    ZR_RefineCurveParameters(curve, run, params);
    for (double& param : params) param = std::min(param, 1.);  // a point near the end may have been put beyond it
  }
}
