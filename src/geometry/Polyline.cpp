#include "geometry/Polyline.h"

#include <cmath>
#include <numbers>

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

// Douglas and Peucker's way: a part is divided at its farthest point, until none is too far off.
std::vector<std::size_t> ZR_FindBends(std::span<const Point> points, double tolerance) {
  if (points.empty()) return {};
  std::vector<std::size_t> kept{0};
  std::vector<std::size_t> ends;  // of the parts still to be looked at; the nearest last
  if (points.size() > 1) ends.push_back(points.size() - 1);
  while (!ends.empty()) {
    const std::size_t first = kept.back(), last = ends.back();
    std::size_t farthest = last;
    double most = tolerance;
    for (std::size_t i = first + 1; i < last; ++i) {
      const double distance = ZR_PointLineDistance(points[i], points[first], points[last]);
      if (distance > most) {
        most = distance;
        farthest = i;
      }
    }
    if (farthest != last) {
      ends.push_back(farthest);
      continue;
    }
    kept.push_back(last);
    ends.pop_back();
  }
  return kept;
}

std::vector<Point> ZR_ReducePolyline(std::span<const Point> points, double tolerance) {
  std::vector<Point> kept;
  for (const std::size_t i : ZR_FindBends(points, tolerance)) kept.push_back(points[i]);
  return kept;
}

bool ZR_IsCorner(Point from, Point at, Point to, double distance) {
  const double turn = std::abs(std::atan2(ZR_Cross(at - from, to - at), ZR_Dot(at - from, to - at)));
  const double side = std::min(ZR_Distance(from, at), ZR_Distance(at, to));
  return turn > std::numbers::pi / 6 && side / 2 * std::tan(turn / 4) > distance;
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
  // Around a convex polygon, edges turn from forwards to backwards once, and once back.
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
