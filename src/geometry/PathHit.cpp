// What lies at a point of a sub-path, and how two sub-paths lie to each other.
#include <algorithm>
#include <cmath>

#include "geometry/Boxes.h"
#include "geometry/VyrnPath.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

// Along the edge that ends in `to`: does a ray from the point to the right cross it?
bool CrossesRay(Point at, Point from, Point to) {
  return (to.y <= at.y) != (from.y <= at.y) && at.x < to.x + (at.y - to.y) * (from.x - to.x) / (from.y - to.y);
}

CZR_DoubleRect BoxOf(const PathSegment& segment) {
  CZR_DoubleRect box = ZR_BoxBetween(segment.start->position, segment.end->position);
  if (segment.IsCurve()) box.Include(ZR_BoxBetween(segment.control1->position, segment.control2->position));
  return box;
}

double DistanceToBox(Point at, const CZR_DoubleRect& box) { return ZR_Distance(at, ZR_NearestInBox(at, box)); }

Point NearestPoint(Point at, const PathSegment& segment) {
  if (segment.IsCurve()) return segment.GetCurve().NearestPoint(at).point;
  return ZR_ClosestPointOnSegment(at, segment.start->position, segment.end->position);
}

}  // namespace

bool ZR_PolygonContains(std::span<const Point> polygon, Point at) {
  bool inside = false;
  Point previous = polygon.empty() ? Point{} : polygon.back();
  for (const Point& corner : polygon) {
    inside ^= CrossesRay(at, previous, corner);
    previous = corner;
  }
  return inside;
}

bool ZR_PolygonContains(std::span<const Point> polygon, std::span<const Point> other) {
  if (polygon.empty() || other.empty()) return !polygon.empty();
  const auto [top, bottom] = std::ranges::minmax(other, {}, &Point::y);
  // Few of a large outline's edges are on the height of a small hole in it.
  std::vector<std::pair<Point, Point>> edges;
  Point previous = polygon.back();
  for (const Point& corner : polygon) {
    const auto [high, low] = std::minmax(previous.y, corner.y);
    if (high <= bottom.y && low > top.y) edges.emplace_back(previous, corner);
    previous = corner;
  }
  return std::ranges::all_of(other, [&](Point at) {
    bool inside = false;
    for (const auto& [from, to] : edges) inside ^= CrossesRay(at, from, to);
    return inside;
  });
}

int CZR_VyrnPath::GetWinding(Point at) const {
  if (m_points.empty() || !m_nodeBounds.Contains(at)) return 0;
  int winding = 0;
  Point previous = m_points.back()->position;
  for (const CZR_VyrnPathPoint* node : m_points) {
    if (CrossesRay(at, previous, node->position)) winding += node->position.y > previous.y ? 1 : -1;
    previous = node->position;
  }
  return winding;
}

bool CZR_VyrnPath::MayContain(const CZR_VyrnPath& other) const {
  const CZR_DoubleRect &mine = m_curveBounds, &theirs = other.m_curveBounds;
  const auto isNear = [](double a, double b) { return std::abs(a - b) <= 20; };
  return m_closed && (mine.Contains(theirs) || (isNear(mine.left, theirs.left) && isNear(mine.right, theirs.right) &&
                                                isNear(mine.top, theirs.top) && isNear(mine.bottom, theirs.bottom)));
}

bool CZR_VyrnPath::ContainsPath(const CZR_VyrnPath& other) const {
  if (!MayContain(other)) return false;
  return ZR_PolygonContains(Flatten({.step = 5}), other.Flatten({.step = 5}));
}

bool CZR_VyrnPath::IntersectsPath(const CZR_VyrnPath& other) const {
  if (!m_curveBounds.Overlaps(other.m_curveBounds)) return false;
  const std::vector<Point> mine = Flatten({.step = 5}), theirs = other.Flatten({.step = 5});
  for (std::size_t i = 1; i < theirs.size(); ++i) {
    const CZR_DoubleRect box = ZR_BoxBetween(theirs[i - 1], theirs[i]);
    if (!m_curveBounds.Overlaps(box)) continue;
    for (std::size_t k = 1; k < mine.size(); ++k) {
      if (box.Overlaps(ZR_BoxBetween(mine[k - 1], mine[k])) &&
          ZR_SegmentsTouch(theirs[i - 1], theirs[i], mine[k - 1], mine[k]))
        return true;
    }
  }
  return false;
}

std::optional<CZR_VyrnPathHit> CZR_VyrnPath::FindNearestHit(Point at, double within, PathHitFlags flags) const {
  std::optional<CZR_VyrnPathHit> best;
  if (DistanceToBox(at, m_nodeBounds) >= within) return best;
  for (const PathSegment& segment : GetSegments()) {
    if (HasAny(flags, PathHitFlags::SkipLastSegment) && segment.end->IsLast()) continue;
    if (DistanceToBox(at, BoxOf(segment)) >= within) continue;
    const Point nearest = NearestPoint(at, segment);
    const double distance = ZR_Distance(at, nearest);
    if (distance >= within) continue;
    within = distance;
    best = {segment, nearest, distance};
  }
  return best;
}
