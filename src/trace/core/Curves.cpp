#include "trace/core/Curves.h"

#include <optional>

#include "geometry/Lines.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

double TwiceArea(Point a, Point b, Point c) { return ZR_Cross(b - a, c - a); }
int Sign(double value) { return (value > 0) - (value < 0); }

// 0 where the vertex lies within a pixel of the line between its neighbours, and towards 4/3 the farther it stands out.
double Sharpness(Point before, Point vertex, Point after) {
  const double span = std::abs(after.x - before.x) + std::abs(after.y - before.y);
  if (span == 0) return 4.0 / 3;
  const double height = std::abs(TwiceArea(before, vertex, after) / span);
  return (height > 1 ? 1 - 1 / height : 0) / 0.75;
}

// Where a curve runs parallel to a line.
std::optional<Point> FindTangentPoint(const CZR_CubicBezier& curve, Point along) {
  const double first = ZR_Cross(curve.control1 - curve.start, along);
  const double middle = ZR_Cross(curve.control2 - curve.control1, along);
  const double last = ZR_Cross(curve.end - curve.control2, along);
  const double a = first - 2 * middle + last, b = -2 * first + 2 * middle;
  const double discriminant = b * b - 4 * a * first;
  if (a == 0 || discriminant < 0) return std::nullopt;
  for (const double root : {std::sqrt(discriminant), -std::sqrt(discriminant)})
    if (const double t = (-b + root) / (2 * a); t >= 0 && t <= 1) return curve.PointAt(t);
  return std::nullopt;
}

struct Merged {
  TracedSegment segment;
  double penalty;
};

// Makes one curve of the segments after `from`, up to `to`. Indices run up to twice around the outline.
class Merger {
 public:
  Merger(std::span<const RoundedVertex> outline, double tolerance)
      : m_outline(outline), m_count(int(outline.size())), m_tolerance(tolerance), m_areaUpTo(m_count + 1) {
    for (int i = 1; i <= m_count; ++i) {
      double area = m_areaUpTo[i - 1];
      if (const double smoothness = At(i).smoothness; !At(i).segment.isCorner) {
        area += 0.3 * smoothness * (4 - smoothness) * TwiceArea(End(i - 1), Vertex(i), End(i)) / 2;
        area += TwiceArea(Vertex(0), End(i - 1), End(i)) / 2;
      }
      m_areaUpTo[i] = area;
    }
  }

  const RoundedVertex& At(int i) const { return m_outline[i < m_count ? i : i - m_count]; }

  std::optional<Merged> Merge(int from, int to) const {
    if (to - from == m_count || !BendsOneWay(from, to)) return std::nullopt;
    const std::optional<CZR_CubicBezier> curve = CurveOfSameArea(from, to);
    double penalty = 0;
    if (!curve || !TouchesEdges(*curve, from, to, penalty) || !ReachesBulges(*curve, from, to, penalty))
      return std::nullopt;
    return Merged{{curve->control1, curve->control2, curve->end}, penalty};
  }

 private:
  Point Vertex(int i) const { return At(i).vertex; }
  Point End(int i) const { return At(i).segment.end; }
  int Bend(int i) const {
    return At(i).segment.isCorner ? 0 : Sign(TwiceArea(Vertex(i - 1), Vertex(i), Vertex(i + 1)));
  }

  // Whether the line has no corner, and turns by at most 179 degrees.
  bool BendsOneWay(int from, int to) const {
    constexpr double kCosineOfWidestBend = -0.999847695156;
    const int bend = Bend(from + 1);
    if (bend == 0) return false;
    const Point first = Vertex(from + 1) - Vertex(from);
    for (int i = from + 2; i <= to; ++i) {
      const Point edge = Vertex(i + 1) - Vertex(i);
      if (Bend(i) != bend || Sign(ZR_Cross(first, edge)) != bend ||
          ZR_Dot(first, edge) < ZR_Length(first) * ZR_Length(edge) * kCosineOfWidestBend)
        return false;
    }
    return true;
  }

  // A curve with the ends and tangents of the segments, and with the same area between it and its chord.
  std::optional<CZR_CubicBezier> CurveOfSameArea(int from, int to) const {
    const Point start = End(from), firstVertex = Vertex(from + 1), lastVertex = Vertex(to), end = End(to);
    const double area = m_areaUpTo[to] - m_areaUpTo[from] - TwiceArea(Vertex(0), start, end) / 2;
    const double a1 = TwiceArea(start, firstVertex, lastVertex), a2 = TwiceArea(start, firstVertex, end);
    const double a3 = TwiceArea(start, lastVertex, end), a4 = a1 + a3 - a2;
    if (a2 == a1) return std::nullopt;
    const double startToApex = a3 / (a3 - a4), endToApex = a2 / (a2 - a1);  // the apex: where the two tangents cross
    const double triangle = a2 * startToApex / 2;
    if (triangle == 0) return std::nullopt;
    const double reach = 2 - std::sqrt(4 - area / triangle / 0.3);
    if (!std::isfinite(reach * startToApex)) return std::nullopt;
    return CZR_CubicBezier{start, ZR_Lerp(start, firstVertex, startToApex * reach),
                           ZR_Lerp(end, lastVertex, endToApex * reach), end};
  }

  // Whether the curve passes each edge between the vertices closely, at the point where it runs parallel to that edge.
  bool TouchesEdges(const CZR_CubicBezier& curve, int from, int to, double& penalty) const {
    for (int i = from + 1; i < to; ++i) {
      const Point a = Vertex(i), b = Vertex(i + 1);
      const std::optional<Point> nearest = FindTangentPoint(curve, b - a);
      if (!nearest) return false;
      const double distance = TwiceArea(a, b, *nearest) / ZR_Distance(a, b);
      if (std::abs(distance) > m_tolerance || ZR_Dot(b - a, *nearest - a) < 0 || ZR_Dot(a - b, *nearest - b) < 0)
        return false;
      penalty += distance * distance;
    }
    return true;
  }

  // Whether the curve stands out from the chord of each segment about as far as that segment does, or farther.
  bool ReachesBulges(const CZR_CubicBezier& curve, int from, int to, double& penalty) const {
    for (int i = from + 1; i <= to; ++i) {
      const Point a = End(i - 1), b = End(i);
      const std::optional<Point> farthest = FindTangentPoint(curve, b - a);
      if (!farthest) return false;
      const double chord = ZR_Distance(a, b);
      const double bulge = TwiceArea(a, b, Vertex(i)) / chord * (0.75 * At(i).smoothness);
      const double reached = TwiceArea(a, b, *farthest) / chord;
      const double shortBy = bulge < 0 ? reached - bulge : bulge - reached;
      if (shortBy > m_tolerance) return false;
      if (shortBy > 0) penalty += shortBy * shortBy;
    }
    return true;
  }

  std::span<const RoundedVertex> m_outline;
  int m_count;
  double m_tolerance;
  std::vector<double> m_areaUpTo;  // what the curves up to each one sweep, seen from the first vertex
};

}  // namespace

std::vector<RoundedVertex> ZR_FitCorners(std::span<const Point> polygon, double cornerThreshold) {
  const std::size_t count = polygon.size();
  std::vector<RoundedVertex> outline(count);
  for (std::size_t i = 0; i < count; ++i) {
    const Point before = polygon[(i + count - 1) % count], vertex = polygon[i], after = polygon[(i + 1) % count];
    const Point end = ZR_MidPoint(after, vertex);
    const double sharpness = Sharpness(before, vertex, after);
    if (sharpness > cornerThreshold) {
      outline[i] = {{.control2 = vertex, .end = end, .isCorner = true}, vertex};
      continue;
    }
    const double smoothness = std::clamp(sharpness, 0.55, 1.0), reach = 0.5 + 0.5 * smoothness;
    outline[i] = {{ZR_Lerp(before, vertex, reach), ZR_Lerp(after, vertex, reach), end}, vertex, smoothness};
  }
  return outline;
}

std::vector<TracedSegment> ZR_MergeCurveSegments(std::span<const RoundedVertex> outline, double tolerance) {
  const Merger merger(outline, tolerance);
  struct Way {  // the best replacement for the first segments, up to one of them
    int segments = 0;
    double penalty = 0;
    int from = 0;
    TracedSegment last{};
  };
  const int count = int(outline.size());
  std::vector<Way> best(count + 1);
  for (int to = 1; to <= count; ++to) {
    Way& way = best[to] = {best[to - 1].segments + 1, best[to - 1].penalty, to - 1, merger.At(to).segment};
    for (int from = to - 2; from >= 0; --from) {
      const std::optional<Merged> merged = merger.Merge(from, to);
      if (!merged) break;
      const Way other{best[from].segments + 1, best[from].penalty + merged->penalty, from, merged->segment};
      if (std::pair(other.segments, other.penalty) < std::pair(way.segments, way.penalty)) way = other;
    }
  }
  std::vector<TracedSegment> segments(best[count].segments);
  for (int to = count; to > 0; to = best[to].from) segments[best[to].segments - 1] = best[to].last;
  return segments;
}
