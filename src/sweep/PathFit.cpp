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
  }

  // Where the longest run from that point ends. Three points always fit; steps double until one fails.
  std::size_t FindEnd(std::size_t first) {
    std::size_t fits = std::min(first + 2, m_points.size() - 1), fails = m_points.size();
    for (std::size_t step = 8; fits + 1 < fails; step *= fails == m_points.size() ? 2 : 1) {
      const std::size_t last = fails == m_points.size() ? std::min(fits + step, fails - 1) : (fits + fails) / 2;
      const auto curve = Solve(first, last);
      (curve && ErrorOf(*curve) < m_mostError ? fits : fails) = last;
    }
    return fits;
  }

  // Of a run of at least three points that fits.
  CZR_CubicBezier GetCurve(std::size_t first, std::size_t last) {
    if (last == first + 2) {
      const Point start = m_points[first], middle = m_points[first + 1], end = m_points[last];
      return {start, ZR_Lerp(start, middle, 1. / 3), ZR_Lerp(end, middle, 1. / 3), end};
    }
    const CZR_CubicBezier curve = *Solve(first, last);
    const double error = ErrorOf(curve);
    ZR_RefineCurveParameters(curve, m_run, m_params);
    const auto refined = ZR_SolveControlPoints(m_run, m_params);
    return refined && ErrorOf(*refined) < error + kNothing ? *refined : curve;
  }

 private:
  std::optional<CZR_CubicBezier> Solve(std::size_t first, std::size_t last) {
    const double length = m_lengths[last] - m_lengths[first];
    if (!(length >= kNothing)) return std::nullopt;
    m_run = m_points.subspan(first, last - first + 1);
    m_params.resize(m_run.size());
    for (std::size_t k = 0; k < m_run.size(); ++k) m_params[k] = (m_lengths[first + k] - m_lengths[first]) / length;
    return ZR_SolveControlPoints(m_run, m_params);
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
  std::vector<double> m_lengths;  // from the first point to each
  std::span<const Point> m_run;   // that was solved last
  std::vector<double> m_params;   // of its points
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
