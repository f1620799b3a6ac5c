#include "geometry/Polyline.h"

#include "geometry/Lines.h"

double ZR_PointLineDistance(Point point, Point a, Point b) {
  if (a == b) return ZR_Distance(point, a);
  return std::abs(ZR_Cross(b - a, point - a)) / ZR_Distance(a, b);
}

bool ZR_IsOnRing(std::span<const Point> ring, Point point, double distance) {
  Point from = ring.empty() ? Point() : ring.back();
  for (const Point to : ring) {
    if (ZR_DistanceToSegment(point, from, to) < distance) return true;
    from = to;
  }
  return false;
}

std::vector<Point> ZR_ReducePolyline(std::span<const Point> points, double tolerance) {
  if (points.size() < 3) return {points.begin(), points.end()};
  std::vector<Point> kept{points.front()};
  std::vector<std::size_t> ends{points.size() - 1};  // of the parts still to be looked at; the nearest last
  for (std::size_t first = 0; !ends.empty();) {
    const std::size_t last = ends.back();
    std::size_t farthest = last;
    double most = tolerance;
    for (std::size_t i = first + 1; i < last; ++i) {
      const double distance = ZR_PointLineDistance(points[i], points[first], points[last]);
      if (distance > most) most = distance, farthest = i;
    }
    if (farthest != last) {
      ends.push_back(farthest);
      continue;
    }
    kept.push_back(points[last]);
    first = last;
    ends.pop_back();
  }
  return kept;
}

CZR_PolygonClass ClassifyPolygonConvexity(std::span<const Point> corners) {
  using enum CZR_PolygonClass;
  if (corners.size() < 3) return corners.empty() ? Empty : Flat;
  std::vector<Point> edges;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Point edge = corners[(i + 1) % corners.size()] - corners[i];
    if (edge != Point{}) edges.push_back(edge);
  }
  const auto isForward = [](Point edge) { return edge.x > 0 || (edge.x == 0 && edge.y > 0); };
  bool positive = false, negative = false;
  int reversals = 0;
  for (std::size_t i = 0; i < edges.size(); ++i) {
    const Point edge = edges[i], next = edges[(i + 1) % edges.size()];
    reversals += isForward(edge) != isForward(next);
    positive |= ZR_Cross(edge, next) > 0;
    negative |= ZR_Cross(edge, next) < 0;
  }
  if (!positive && !negative) return reversals > 2 ? FoldedLine : Flat;
  if (positive == negative || reversals > 2) return NotConvex;
  return positive ? ConvexPositive : ConvexNegative;
}
