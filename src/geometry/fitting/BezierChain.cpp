#include "geometry/fitting/BezierChain.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "geometry/Polyline.h"
#include "geometry/fitting/LeastSquares.h"

namespace {

using Points = std::span<const Point>;
using Curves = std::vector<CZR_CubicBezier>;

class Fitter {
 public:
  Fitter(Points positions, double tolerance) : m_tolerance(tolerance), m_points{positions.front()}, m_lengths{0} {
    constexpr double kMostSteps = 20'000;
    double length = 0;
    for (std::size_t i = 1; i < positions.size(); ++i) length += ZR_Distance(positions[i - 1], positions[i]);
    const double step = std::max(tolerance / 2, length / kMostSteps);
    std::vector<Point> drawn = m_points;  // no position twice in a row
    std::vector<std::size_t> places{0};   // of these among the points
    for (const Point at : positions) {
      if (at == drawn.back()) continue;
      AddWay(at, step);
      drawn.push_back(at);
      places.push_back(m_points.size() - 1);
    }
    FindCorners(drawn, places);
  }

  Curves Fit() {
    Curves all;
    for (std::size_t i = 1; i < m_corners.size(); ++i) {
      m_first = m_corners[i - 1];
      m_last = m_corners[i];
      std::ranges::copy(FitStretch(), std::back_inserter(all));
    }
    return all;
  }

 private:
  void AddWay(Point to, double step) {
    const Point from = m_points.back();
    const double before = m_lengths.back(), length = ZR_Distance(from, to);
    const double steps = std::max(1., std::ceil(length / step));
    for (double k = 1; k <= steps; ++k) {
      m_points.push_back(k < steps ? ZR_Lerp(from, to, k / steps) : to);
      m_lengths.push_back(before + length * k / steps);
    }
  }

  // A quick hand leaves few positions: where there are none between two bends, these are no corners.
  void FindCorners(Points drawn, std::span<const std::size_t> places) {
    const std::vector<std::size_t> bends = ZR_FindBends(drawn, m_tolerance);
    m_corners = {0};
    for (std::size_t k = 1; k + 1 < bends.size(); ++k) {
      const std::size_t from = bends[k - 1], at = bends[k], to = bends[k + 1];
      if (at - from > 1 && to - at > 1 && ZR_IsCorner(drawn[from], drawn[at], drawn[to], m_tolerance))
        m_corners.push_back(places[at]);
    }
    m_corners.push_back(m_points.size() - 1);
  }

  // As few curves as the tolerance allows, and these as near as so few can be.
  Curves FitStretch() const {
    constexpr int kHalvings = 5;
    Curves best = *FitWithin(m_tolerance, m_points.size());
    double near = 0, far = m_tolerance;
    for (int i = 0; i < kHalvings; ++i) {
      const double tolerance = (near + far) / 2;
      if (auto curves = FitWithin(tolerance, best.size())) {
        best = std::move(*curves);
        far = tolerance;
      } else {
        near = tolerance;
      }
    }
    return best;
  }

  // Each curve goes as far as it can. Nothing: there would be more than `most`.
  std::optional<Curves> FitWithin(double tolerance, std::size_t most) const {
    constexpr std::size_t kLongest = 1000;  // steps; else a long scribble would take minutes
    Curves curves;
    for (std::size_t first = m_first, end; first < m_last; first = end) {
      if (curves.size() == most) return std::nullopt;
      const Point from = m_points[first], to = m_points[first + 1];
      CZR_CubicBezier longest{from, ZR_Lerp(from, to, 1. / 3), ZR_Lerp(from, to, 2. / 3), to};
      end = first + 1;
      std::size_t last = std::min(first + kLongest, m_last);
      // Halves the range between the farthest point that a curve has reached and the nearest that none has.
      for (std::size_t fails = last + 1; end + 1 < fails; last = (end + fails) / 2) {
        if (const auto curve = FitCurve(first, last, tolerance)) {
          longest = *curve;
          end = last;
        } else {
          fails = last;
        }
      }
      curves.push_back(longest);
    }
    return curves;
  }

  std::optional<CZR_CubicBezier> FitCurve(std::size_t first, std::size_t last, double tolerance) const {
    const std::size_t count = last - first + 1;
    HandleWays ways;  // free at corners
    if (first > m_first) ways.leaving = GetWay(first);
    if (last < m_last) ways.arriving = GetWay(last) * -1;
    return ZR_FitCurve(Points(m_points).subspan(first, count), std::span(m_lengths).subspan(first, count), ways,
                       tolerance);
  }

  // The way along the stroke, of length 1. The curves on both sides of a point have it, and meet smoothly.
  Point GetWay(std::size_t i) const {
    const double at = m_lengths[i];
    const double reach = std::min({2 * m_tolerance, at - m_lengths[m_first], m_lengths[m_last] - at});
    const Point way = PointAt(at + reach) - PointAt(at - reach);
    return way * (1 / std::max(ZR_Length(way), 1e-9));
  }

  Point PointAt(double length) const {
    const std::size_t found = std::ranges::lower_bound(m_lengths, length) - m_lengths.begin();
    const std::size_t i = std::clamp(found, m_first + 1, m_last);
    return ZR_Lerp(m_points[i - 1], m_points[i], (length - m_lengths[i - 1]) / (m_lengths[i] - m_lengths[i - 1]));
  }

  double m_tolerance;
  std::vector<Point> m_points;          // the stroke in short steps: a curve near these is near all of it
  std::vector<double> m_lengths;        // from the first point to each
  std::vector<std::size_t> m_corners;   // and both ends
  std::size_t m_first = 0, m_last = 0;  // of the stretch between two corners that is fitted
};

}  // namespace

std::unique_ptr<CZR_VyrnPath> ZR_FitBezierChain(Points points, double tolerance) {
  constexpr double kLeast = 0.0001;
  if (points.empty()) return nullptr;
  auto path = std::make_unique<CZR_VyrnPath>();
  path->MoveTo(points[0].x, points[0].y);
  for (const auto& [start, control1, control2, end] : Fitter(points, std::sqrt(std::max(kLeast, tolerance))).Fit())
    path->CurveTo(control1.x, control1.y, control2.x, control2.y, end.x, end.y);
  return path;
}
