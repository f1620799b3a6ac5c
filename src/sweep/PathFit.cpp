// Curves for the polylines of a path: each as long as the tolerance allows.
#include <algorithm>
#include <optional>

#include "geometry/fitting/LeastSquares.h"
#include "sweep/Path.h"

namespace Sweep {
namespace {

constexpr double kNothing = 1e-5;

class Fitter {
 public:
  Fitter(std::span<const Point> points, double tolerance) : m_points(points), m_mostError(tolerance * tolerance) {
    m_lengths.assign(points.size(), 0);
    for (std::size_t i = 1; i < points.size(); ++i) {
      m_lengths[i] = m_lengths[i - 1] + ZR_Distance(points[i - 1], points[i]);
    }
    FindCorners(tolerance);
  }

  // Where the longest run from that point ends. Three points always fit, but none runs on past a corner; steps double
  // until one fails.
  std::size_t FindEnd(std::size_t first) {
    const std::size_t corner = *std::ranges::upper_bound(m_corners, first), beyond = corner + 1;
    // `fails` is the nearest end that no curve has reached; while it is `beyond`, none has failed.
    std::size_t fits = std::min(first + 2, corner), fails = beyond;
    for (std::size_t step = 8; fits + 1 < fails; step *= fails == beyond ? 2 : 1) {
      const std::size_t last = fails == beyond ? std::min(fits + step, corner) : (fits + fails) / 2;
      const auto curve = Solve(first, last);
      (curve && ErrorOf(*curve) < m_mostError ? fits : fails) = last;
    }
    return fits;
  }

  // The curve of a run that fits, which has at least three points.
  CZR_CubicBezier GetCurve(std::size_t first, std::size_t last) {
    if (last == first + 2) {
      const Point start = m_points[first], middle = m_points[first + 1], end = m_points[last];
      return {start, ZR_Lerp(start, middle, 1. / 3), ZR_Lerp(end, middle, 1. / 3), end};
    }
    // Solve guesses each point's place on the curve by its way along the line. Once the curve is there, it can be told
    // better, and mostly gives a better curve.
    const CZR_CubicBezier curve = *Solve(first, last);
    const double error = ErrorOf(curve);
    ZR_RefineCurveParameters(curve, m_run, m_params);
    const auto refined = ZR_SolveControlPoints(m_run, m_params);
    const bool isBetter =
        refined && IsTame(*refined, m_lengths[last] - m_lengths[first]) && ErrorOf(*refined) < error + kNothing;
    return isBetter ? *refined : curve;
  }

 private:
  // Finds the points that a curve from a little before them to a little behind them would miss: drawn to a single point
  // in the middle, as GetCurve does, it comes a quarter of the way to it. Of corners that are near each other, the
  // sharpest counts.
  void FindCorners(double tolerance) {
    const double reach = 4 * tolerance;
    double last = 0;  // how far off the last corner is
    for (std::size_t i = 1; i + 1 < m_points.size(); ++i) {
      std::size_t from = i - 1, to = i + 1;
      while (from > 0 && m_lengths[i] - m_lengths[from] < reach) --from;
      while (to + 1 < m_points.size() && m_lengths[to] - m_lengths[i] < reach) ++to;
      // How far is the point off the straight way from `reach` before it to `reach` behind it?
      const Point before = PointAt(from, m_lengths[i] - reach), way = PointAt(to - 1, m_lengths[i] + reach) - before;
      const Point own = m_points[i] - before;
      const double width = ZR_Length(way);
      const double off = width > tolerance ? std::abs(way.x * own.y - way.y * own.x) / width : ZR_Length(own);
      const double missedBy = 0.75 * off;
      if (missedBy < tolerance) continue;
      const bool isNear = !m_corners.empty() && m_lengths[i] - m_lengths[m_corners.back()] < reach / 2;
      if (isNear && off <= last) continue;
      if (isNear) m_corners.pop_back();
      m_corners.push_back(i);
      last = off;
    }
    m_corners.push_back(m_points.size() - 1);
  }

  // A point on the segment that begins at `from`. The length counts from the start of the whole line.
  Point PointAt(std::size_t from, double length) const {
    const double own = m_lengths[from + 1] - m_lengths[from];
    const double share = own > 0 ? std::clamp((length - m_lengths[from]) / own, 0., 1.) : 0;
    return ZR_Lerp(m_points[from], m_points[from + 1], share);
  }

  std::optional<CZR_CubicBezier> Solve(std::size_t first, std::size_t last) {
    const double length = m_lengths[last] - m_lengths[first];
    if (!(length >= kNothing)) return std::nullopt;
    m_run = m_points.subspan(first, last - first + 1);
    m_params.resize(m_run.size());
    for (std::size_t k = 0; k < m_run.size(); ++k) m_params[k] = (m_lengths[first + k] - m_lengths[first]) / length;
    const auto curve = ZR_SolveControlPoints(m_run, m_params);
    return curve && IsTame(*curve, length) ? curve : std::nullopt;
  }

  // Whether a curve stays near its points: between a few of them it may swing far out. A half circle is one and a half
  // times as long as its chord.
  static bool IsTame(const CZR_CubicBezier& curve, double length) {
    return ZR_Distance(curve.start, curve.control1) + ZR_Distance(curve.control1, curve.control2) +
               ZR_Distance(curve.control2, curve.end) <
           1.5 * length;
  }

  double ErrorOf(const CZR_CubicBezier& curve) const {
    double sum = 0;
    for (std::size_t k = 1; k + 1 < m_run.size() && sum < m_mostError; ++k) {
      const Point away = ZR_CurveValueAt(curve, m_params[k]) - m_run[k];
      sum += ZR_Dot(away, away);
    }
    return sum;
  }

  std::span<const Point> m_points;
  double m_mostError;
  std::vector<double> m_lengths;       // from the first point to each
  std::vector<std::size_t> m_corners;  // in order; the last point counts as one
  std::span<const Point> m_run;        // that was solved last
  std::vector<double> m_params;        // the parameters of m_run's points
};

}  // namespace

void Path::FitCurves(double tolerance) {
  if (m_polylines.empty()) return;
  Reset();
  for (const Polyline& line : m_polylines) {
    if (line.size() < 2) continue;
    Fitter fitter(line, tolerance);
    MoveTo(line.front());
    for (std::size_t first = 0, last; first + 1 < line.size(); first = last) {
      last = fitter.FindEnd(first);
      if (last == first + 1) {
        LineTo(line[last]);
      } else {
        const CZR_CubicBezier curve = fitter.GetCurve(first, last);
        CubicTo(curve.control1, curve.control2, curve.end);
      }
    }
    if (ZR_IsNear(line.front(), line.back(), kNothing)) Close();
  }
}

}  // namespace Sweep
