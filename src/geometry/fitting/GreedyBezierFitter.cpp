#include "geometry/fitting/GreedyBezierFitter.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::size_t kFirstStep = 64;  // points
constexpr std::size_t kLongRun = 21;    // from here on errors are summed up, not averaged
constexpr double kFlat = 0.01;          // a curve that close to its chord is a line
constexpr double kNoLength = 0.0001;
constexpr double kSingular = 0.000001;

using Points = std::span<const Point>;

double Squared(Point vector) { return ZR_Dot(vector, vector); }

Point ValueAt(const CZR_CubicBezier& curve, double u) {
  const double v = 1 - u;
  return curve.start * (v * v * v) + curve.control1 * (3 * u * v * v) + curve.control2 * (3 * u * u * v) +
         curve.end * (u * u * u);
}

// With its ends at those of the run, and the controls by least squares. Nothing: the points do not determine them.
std::optional<CZR_CubicBezier> SolveControlPoints(Points run, const std::vector<double>& params) {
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

// Of short runs the mean over their length, which also looks between the points; of long ones the sum.
double ErrorOf(const CZR_CubicBezier& curve, Points run, const std::vector<double>& params) {
  double sum = 0, previous = 0, length = 0;
  for (std::size_t k = 1; k + 1 < run.size(); ++k) {
    const double error = Squared(ValueAt(curve, params[k]) - run[k]);
    if (run.size() >= kLongRun) {
      sum += error;
      continue;
    }
    const double chord = ZR_Distance(run[k - 1], run[k]);
    const double between = Squared(ValueAt(curve, (params[k - 1] + params[k]) / 2) - ZR_MidPoint(run[k - 1], run[k]));
    sum += (previous + error + between) * 0.3333 * chord;
    length += chord;
    previous = error;
  }
  return run.size() >= kLongRun ? sum : sum / (length + ZR_Distance(run[run.size() - 2], run.back()));
}

// Towards the place on the curve nearest to the point.
double Refine(const CZR_CubicBezier& curve, Point point, double u) {
  const Point away = point - ValueAt(curve, u);
  const Point slope = curve.DerivativeAt(u) * (1. / 3);
  const Point bend =
      ZR_Lerp(curve.control2 - curve.control1 * 2 + curve.start, curve.end - curve.control2 * 2 + curve.control1, u);
  const double denominator = 18 * Squared(slope) - 12 * ZR_Dot(away, bend);
  return std::abs(denominator) > 1e-7 ? u + 6 * ZR_Dot(away, slope) / denominator : u;
}

}  // namespace

// The curve of the run from one point to another; nothing when none is near enough.
std::optional<CZR_CubicBezier> CZR_GreedyBezierFitter::TryRun(std::size_t first, std::size_t last) {
  const Points run = m_points.subspan(first, last - first + 1);
  const double length = m_lengths[last] - m_lengths[first];
  if (length < kNoLength) return CZR_CubicBezier{run.front(), run.front(), run.back(), run.back()};
  if (m_points.size() == 3) {
    return CZR_CubicBezier{run[0], ZR_Lerp(run[0], run[1], 1. / 3), ZR_Lerp(run[2], run[1], 1. / 3), run[2]};
  }
  m_params.resize(run.size());
  for (std::size_t k = 0; k < run.size(); ++k) m_params[k] = (m_lengths[first + k] - m_lengths[first]) / length;

  const auto curve = SolveControlPoints(run, m_params);
  if (!curve) return std::nullopt;
  const double error = ErrorOf(*curve, run, m_params);
  if (!(error < m_tolerance * m_tolerance)) return std::nullopt;
  for (std::size_t k = 1; k + 1 < run.size(); ++k) {
    m_params[k] = std::max(m_params[k - 1], Refine(*curve, run[k], m_params[k]));
  }
  const auto refined = SolveControlPoints(run, m_params);
  return refined && ErrorOf(*curve, run, m_params) < error + 0.00001 ? refined : curve;
}

std::unique_ptr<CZR_VyrnPath> CZR_GreedyBezierFitter::FitPoints(Points points, double tolerance) {
  if (points.size() < 2) return nullptr;
  m_points = points;
  m_tolerance = tolerance;
  m_lengths.assign(points.size(), 0);
  for (std::size_t i = 1; i < points.size(); ++i)
    m_lengths[i] = m_lengths[i - 1] + ZR_Distance(points[i - 1], points[i]);

  auto path = std::make_unique<CZR_VyrnPath>();
  path->MoveTo(points[0].x, points[0].y);
  for (std::size_t start = 0, end; start + 1 < points.size(); start = end) {
    end = start + 1;
    std::optional<CZR_CubicBezier> curve;  // none: a line
    bool isGrowing = true;                 // steps double until one fails: a long line would take forever
    for (std::size_t step = kFirstStep; step > 0;) {
      const auto longer = end + step < points.size() ? TryRun(start, end + step) : std::nullopt;
      isGrowing = isGrowing && longer;
      if (longer) {
        curve = longer;
        end += step;
      }
      if (isGrowing) step *= 2;
      if (!longer) step /= 2;
    }
    if (!curve || curve->IsFlat(kFlat)) {
      path->LineTo(points[end].x, points[end].y);
    } else {
      path->CurveTo(curve->control1.x, curve->control1.y, curve->control2.x, curve->control2.y, points[end].x,
                    points[end].y);
    }
  }
  return path;
}
