#include "geometry/fitting/FewerNodes.h"

#include <algorithm>
#include <array>

#include "geometry/Polyline.h"
#include "geometry/fitting/LeastSquares.h"

namespace {

// The way in which a curve leaves its start, of length 1.
Point GetLeaving(const CZR_CubicBezier& curve) {
  constexpr double kNear = 1e-6;
  const Point to = !ZR_IsNear(curve.control1, curve.start, kNear)   ? curve.control1
                   : !ZR_IsNear(curve.control2, curve.start, kNear) ? curve.control2
                                                                    : curve.end;
  return (to - curve.start) * (1 / ZR_Distance(curve.start, to));
}

class Joiner {
 public:
  Joiner(const OutlineSegments& outline, bool isClosed, double tolerance)
      : m_outline(outline), m_isClosed(isClosed), m_tolerance(tolerance), m_points{outline.front().curve.start} {
    for (const auto& [curve, isCurve] : outline) {
      const int steps = isCurve ? 12 : 4;
      for (int k = 1; k <= steps; ++k) {
        m_points.push_back(ZR_CurveValueAt(curve, double(k) / steps));
        m_lengths.push_back(m_lengths.back() + ZR_Distance(m_points.end()[-2], m_points.back()));
      }
      m_nodes.push_back(m_points.size() - 1);
    }
  }

  OutlineSegments Join() const {
    OutlineSegments joined;
    for (std::size_t first = 0, corner = 0, end; first < m_outline.size(); first = end) {
      if (first == corner) corner = FindCorner(first);
      const std::size_t most = corner - (m_isClosed && corner == first + m_outline.size());  // a ring keeps two nodes
      OutlineSegment longest = m_outline[first];
      end = first + 1;
      // Steps double until one fails; then the range between the last success and the first failure is halved.
      for (std::size_t step = 1, fails = most + 1; end + 1 < fails; step *= 2) {
        const bool hasFailed = fails <= most;
        const std::size_t last = hasFailed ? (end + fails) / 2 : std::min(end + step, most);
        if (const auto segment = JoinRun(first, last)) {
          longest = *segment;
          end = last;
        } else {
          fails = last;
        }
      }
      joined.push_back(longest);
    }
    return joined;
  }

 private:
  std::optional<OutlineSegment> JoinRun(std::size_t first, std::size_t end) const {
    const std::size_t from = m_nodes[first], count = m_nodes[end] - from + 1;
    const auto run = std::span(m_points).subspan(from, count);
    const auto isNearLine = [&](Point at) { return ZR_DistanceToSegment(at, run.front(), run.back()) < m_tolerance; };
    const bool isLine =
        std::ranges::none_of(std::span(m_outline).subspan(first, end - first), &OutlineSegment::isCurve);
    if (isLine && std::ranges::all_of(run, isNearLine)) return ZR_LineSegment(run.front(), run.back());
    HandleWays ways;
    if (IsSmooth(first)) ways.leaving = GetLeaving(m_outline[first].curve);
    if (IsSmooth(end)) ways.arriving = GetLeaving(m_outline[end - 1].curve.Reversed());
    const auto curve = ZR_FitCurve(run, std::span(m_lengths).subspan(from, count), ways, m_tolerance);
    return curve ? std::optional(OutlineSegment{*curve, true}) : std::nullopt;
  }

  // The next one, or the end of the outline. No segment runs on past it.
  std::size_t FindCorner(std::size_t node) const {
    const auto getLength = [this](std::size_t i) { return m_lengths[m_nodes[i + 1]] - m_lengths[m_nodes[i]]; };
    while (++node < m_outline.size()) {
      const CZR_CubicBezier &before = m_outline[node - 1].curve, &behind = m_outline[node].curve;
      const Point from = behind.start + GetLeaving(before.Reversed()) * getLength(node - 1);
      const Point to = behind.start + GetLeaving(behind) * getLength(node);
      if (ZR_IsCorner(from, behind.start, to, m_tolerance)) break;
    }
    return node;
  }

  bool IsSmooth(std::size_t node) const {
    constexpr double kStraightOn = 0.985;  // the cosine of 10 degrees
    const std::size_t count = m_outline.size();
    if (!m_isClosed && node % count == 0) return false;
    const OutlineSegment &before = m_outline[(node + count - 1) % count], &behind = m_outline[node % count];
    return (before.isCurve || behind.isCurve) &&
           ZR_Dot(GetLeaving(before.curve.Reversed()), GetLeaving(behind.curve)) < -kStraightOn;
  }

  const OutlineSegments& m_outline;
  bool m_isClosed;
  double m_tolerance;
  std::vector<Point> m_points;          // on the outline
  std::vector<double> m_lengths{0};     // from the first point to each
  std::vector<std::size_t> m_nodes{0};  // which of the points are nodes
};

}  // namespace

OutlineSegments ZR_JoinSegments(OutlineSegments outline, bool isClosed, double tolerance) {
  constexpr double kNothing = 1e-6;
  const auto isPoint = [](const OutlineSegment& segment) {
    const auto& [start, control1, control2, end] = segment.curve;
    return std::ranges::all_of(std::array{control1, control2, end},
                               [&](Point at) { return ZR_IsNear(at, start, kNothing); });
  };
  if (std::ranges::all_of(outline, isPoint)) return outline;
  std::erase_if(outline, isPoint);
  OutlineSegments joined = Joiner(outline, isClosed, tolerance).Join();
  const bool isFlat = isClosed && joined.size() < 3 && std::ranges::none_of(joined, &OutlineSegment::isCurve);
  return isFlat ? outline : joined;
}
