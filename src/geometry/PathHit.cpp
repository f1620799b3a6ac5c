// What lies at a point of a sub-path or of a path list, and which sub-paths lie inside others.
#include <algorithm>
#include <cmath>
#include <utility>

#include "geometry/Boxes.h"
#include "geometry/VyrnPathList.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

// Units by which the box of a sub-path may differ from that of the one that it lies in.
constexpr double kSlack = 20;

// Along the edge that ends in `to`: does a ray from the point to the right cross it?
bool CrossesRay(Point at, Point from, Point to) {
  // One end of a crossing edge has y <= at.y and the other has not, so a level edge is refused
  // before the division by from.y - to.y. For the edge from (0, 0) to (10, 10) and at = (2, 5),
  // the ray meets it at x = 10 + (5 - 10) * (0 - 10) / (0 - 10) = 5, right of 2: a crossing.
  return (to.y <= at.y) != (from.y <= at.y) && at.x < to.x + (at.y - to.y) * (from.x - to.x) / (from.y - to.y);
}

// A Bezier curve stays within the hull of its four points, so a box around them holds it without a
// search for its extremes, though it may be larger than the curve.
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

// Even-odd rule: each crossing flips the result. The first edge runs from the last corner to the
// first, so the start need not be repeated; if it is, that edge has no length and crosses nothing.
bool ZR_PolygonContains(std::span<const Point> polygon, Point at) {
  bool inside = false;
  Point previous = polygon.empty() ? Point{} : polygon.back();
  for (const Point& corner : polygon) {
    inside ^= CrossesRay(at, previous, corner);
    previous = corner;
  }
  return inside;
}

// Tests the corners of the other polygon, not its edges. An empty polygon contains nothing; one
// with corners contains an empty other.
bool ZR_PolygonContains(std::span<const Point> polygon, std::span<const Point> other) {
  if (polygon.empty() || other.empty()) return !polygon.empty();
  const auto [top, bottom] = std::ranges::minmax(other, {}, &Point::y);
  // Few of a large outline's edges are on the height of a small hole in it.
  std::vector<std::pair<Point, Point>> edges;
  Point previous = polygon.back();
  for (const Point& corner : polygon) {
    const auto [high, low] = std::minmax(previous.y, corner.y);
    // The same half-open rule as in CrossesRay. If the other polygon spans y from 40 to 60, an
    // edge from 60 to 80 is kept, while one from 20 to 40 can be crossed at none of these heights.
    if (high <= bottom.y && low > top.y) edges.emplace_back(previous, corner);
    // Must come after the test: high and low are references, one of them to previous.y.
    previous = corner;
  }
  return std::ranges::all_of(other, [&](Point at) {
    bool inside = false;
    for (const auto& [from, to] : edges) inside ^= CrossesRay(at, from, to);
    return inside;
  });
}

// Sums signed crossings over the edges between neighbours in m_points, starting with the one from
// the last point to the first: +1 where y grows along the edge, -1 where it falls.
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

// A cheap test before polygons are compared. Boxes that nearly coincide pass too: sides at 0 and
// 100 against -15 and 110 differ by 15 and 10, within the slack. An open path contains nothing.
bool CZR_VyrnPath::MayContain(const CZR_VyrnPath& other) const {
  const CZR_DoubleRect &mine = m_curveBounds, &theirs = other.m_curveBounds;
  const auto isNear = [](double a, double b) { return std::abs(a - b) <= kSlack; };
  return m_closed && (mine.Contains(theirs) || (isNear(mine.left, theirs.left) && isNear(mine.right, theirs.right) &&
                                                isNear(mine.top, theirs.top) && isNear(mine.bottom, theirs.bottom)));
}

bool CZR_VyrnPath::ContainsPath(const CZR_VyrnPath& other) const {
  if (!MayContain(other)) return false;
  return ZR_PolygonContains(Flatten({.step = 5}), other.Flatten({.step = 5}));
}

// Compares the two as polylines, piece by piece. A path that lies inside the other without
// touching it does not intersect it.
bool CZR_VyrnPath::IntersectsPath(const CZR_VyrnPath& other) const {
  if (!m_curveBounds.Overlaps(other.m_curveBounds)) return false;
  const std::vector<Point> mine = Flatten({.step = 5}), theirs = other.Flatten({.step = 5});
  for (std::size_t i = 1; i < theirs.size(); ++i) {
    const CZR_DoubleRect box = ZR_BoxBetween(theirs[i - 1], theirs[i]);
    // Spares the whole inner loop for pieces that lie away from this path.
    if (!m_curveBounds.Overlaps(box)) continue;
    for (std::size_t k = 1; k < mine.size(); ++k) {
      if (box.Overlaps(ZR_BoxBetween(mine[k - 1], mine[k])) &&
          ZR_SegmentsTouch(theirs[i - 1], theirs[i], mine[k - 1], mine[k]))
        return true;
    }
  }
  return false;
}

// The limit is exclusive: a point exactly that far away is no hit, and of two equally near
// segments the earlier one stays.
std::optional<CZR_VyrnPathHit> CZR_VyrnPath::FindNearestHit(Point at, double within, PathHitFlags flags) const {
  std::optional<CZR_VyrnPathHit> best;
  if (DistanceToBox(at, m_nodeBounds) >= within) return best;
  for (const PathSegment& segment : GetSegments()) {
    if (HasAny(flags, PathHitFlags::SkipLastSegment) && segment.end->IsLast()) continue;
    if (DistanceToBox(at, BoxOf(segment)) >= within) continue;
    const Point nearest = NearestPoint(at, segment);
    const double distance = ZR_Distance(at, nearest);
    if (distance >= within) continue;
    // Each hit narrows the search, so after one at distance 6 a segment whose box is 7 away is
    // skipped without its nearest point being computed.
    within = distance;
    best = {segment, nearest, distance};
  }
  return best;
}

// Const, yet it writes the kind of each sub-path. The stale flag is cleared at once, so further
// calls cost nothing until it is set again.
void CZR_VyrnPathList::MarkInnerPaths() const {
  if (!std::exchange(m_innerMarksStale, false)) return;
  for (const auto& path : m_paths) path->kind = PathKind::Outer;
  if (m_paths.size() == 1) {
    m_paths.front()->kind = PathKind::Only;
    return;
  }
  // Sub-paths are looked at from left to right: what lies inside one begins right of its left edge, give or take the
  // slack of MayContain.
  struct Outline {
    CZR_VyrnPath* path;
    std::vector<Point> polygon{};
  };
  std::vector<Outline> outlines;
  for (const auto& path : m_paths) outlines.push_back({path.get()});
  const auto left = [](const Outline& outline) { return outline.path->GetCurveBounds().left; };
  std::ranges::sort(outlines, {}, left);
  // Flattens a sub-path when its polygon is first needed, and keeps the result for later pairs.
  // The references stay valid because the list of outlines no longer grows or moves.
  const auto polygonOf = [](Outline& outline) -> const std::vector<Point>& {
    if (outline.polygon.empty()) outline.polygon = outline.path->Flatten({});
    return outline.polygon;
  };
  for (Outline& outer : outlines) {
    const CZR_DoubleRect& box = outer.path->GetCurveBounds();
    // The sort by left edge makes this search possible. For a box from 100 to 300, the candidates
    // are those whose left edge lies between 80 and 320.
    for (auto inner = std::ranges::lower_bound(outlines, box.left - kSlack, {}, left);
         inner != outlines.end() && left(*inner) <= box.right + kSlack; ++inner) {
      // One container is enough to mark a path. Depth is not counted: an island within a hole is
      // marked as inner too.
      if (inner->path == outer.path || inner->path->kind == PathKind::Inner) continue;
      if (!outer.path->MayContain(*inner->path)) continue;
      if (ZR_PolygonContains(polygonOf(outer), polygonOf(*inner))) inner->path->kind = PathKind::Inner;
    }
  }
}

bool CZR_VyrnPathList::IsInner(const CZR_VyrnPath& path) const {
  MarkInnerPaths();
  return path.kind == PathKind::Inner;
}

void CZR_VyrnPathList::RemoveInnerPaths() {
  MarkInnerPaths();
  // Before the erasure, which destroys the path that the pen pointer refers to.
  if (m_penPath && m_penPath->kind == PathKind::Inner) m_penPath = nullptr;
  std::erase_if(m_paths, [](const auto& path) { return path->kind == PathKind::Inner; });
  UniteBounds();
}

// Closed paths count by their winding, open ones by the distance to their outline, where one hit
// settles the matter. With OutlineOnly, the sum stays 0 and outlines alone decide.
bool CZR_VyrnPathList::HitTest(Point at, double tolerance, PathHitFlags flags) const {
  int winding = 0;
  const bool isFilled = !HasAny(flags, PathHitFlags::OutlineOnly);
  for (const auto& path : m_paths) {
    if (HasAny(flags, PathHitFlags::SkipInner) && IsInner(*path)) continue;
    if (isFilled && (path->IsClosed() || HasAny(flags, PathHitFlags::OpenFilled))) winding += path->GetWinding(at);
    if (!(isFilled && path->IsClosed()) && path->FindNearestHit(at, tolerance)) return true;
  }
  // Two nested paths of the same direction sum to 2: a hit by the winding rule, none by the
  // even-odd rule. The test against 0 also holds for negative odd sums, whose remainder is -1.
  return HasAny(flags, PathHitFlags::Winding) ? winding != 0 : winding % 2 != 0;
}

bool CZR_VyrnPathList::HitOutline(Point at, double tolerance, double zoom, PathHitFlags flags) const {
  // Below a zoom of 1 the reach grows, to less than double for positive zooms: a tolerance of 4 at
  // zoom 0.5 becomes 4 * 1.5 = 6.
  return FindNearestHit(at, zoom < 1 ? tolerance * (2 - zoom) : tolerance, flags).has_value();
}

std::optional<CZR_VyrnPathHit> CZR_VyrnPathList::FindNearestHit(Point at, double within, PathHitFlags flags) const {
  std::optional<CZR_VyrnPathHit> best;
  for (const auto& path : m_paths) {
    if (HasAny(flags, PathHitFlags::SkipInner) && IsInner(*path)) continue;
    // With the best distance as the limit, a later path must be strictly nearer to be returned at
    // all, so any hit may replace the best one.
    const std::optional<CZR_VyrnPathHit> hit = path->FindNearestHit(at, best ? best->distance : within, flags);
    if (hit) best = hit;
  }
  return best;
}

bool CZR_VyrnPathList::BoxHit(Point at, Point margin) const {
  // A level or upright line has a box too thin to hit.
  const double mx = m_nodeBounds.Width() < 1 ? std::max(margin.x, 1.0) : margin.x;
  const double my = m_nodeBounds.Height() < 1 ? std::max(margin.y, 1.0) : margin.y;
  return m_nodeBounds.Overlaps({at.x - mx, at.y - my, at.x + mx, at.y + my});
}

static bool IsWanted(const CZR_VyrnPathPoint& node, PointSearch flags) {
  if (!node.shown) return false;
  if (HasAny(flags, PointSearch::AnchorsOnly) && node.IsControlPoint()) return false;
  // While drawing, the selection of handles plays no part.
  if (HasAny(flags, PointSearch::WhileDrawing)) return !node.floating;
  return node.IsAnchor() || node.selected || !HasAny(flags, PointSearch::SelectedHandles);
}

std::vector<CZR_VyrnPathPoint*> CZR_VyrnPathList::CollectPointsInRect(const CZR_DoubleRect& rect,
                                                                      PointSearch flags) const {
  std::vector<CZR_VyrnPathPoint*> found;
  for (const auto& path : m_paths) {
    // While the pen tool draws a path, its newest nodes lie outside the path's box.
    if (path.get() != m_penPath && !path->GetNodeBounds().Overlaps(rect)) continue;
    if (HasAny(flags, PointSearch::SkipInner) && IsInner(*path)) continue;
    for (CZR_VyrnPathPoint* node : path->GetPoints()) {
      if (!node->IsInRect(rect) || !IsWanted(*node, flags)) continue;
      if (path->IsClosed() && node->IsFirst()) continue;  // the last node lies at the same place
      // In a closed path the first node was passed over already, so with SkipLast neither of the
      // two end nodes is listed.
      if (HasAny(flags, PointSearch::SkipLast) && node->IsLast()) continue;
      found.push_back(node);
    }
  }
  return found;
}

CZR_VyrnPathPoint* CZR_VyrnPathList::FindPointAt(Point at, PointSearch flags) const {
  const auto found = CollectPointsInRect({at.x - 3, at.y - 3, at.x + 3, at.y + 3}, flags);
  return found.empty() ? nullptr : found.front();
}

// The search area is a square, not a circle: with a reach of 10, a node 9 away in both x and y is
// found, at a distance of about 12.7.
CZR_VyrnPathPoint* CZR_VyrnPathList::FindNearestPoint(Point at, PointSearch flags, double within) const {
  const auto found = CollectPointsInRect({at.x - within, at.y - within, at.x + within, at.y + within}, flags);
  const auto nearest = std::ranges::min_element(
      found, {}, [at](const CZR_VyrnPathPoint* node) { return ZR_Distance(at, node->position); });
  return nearest == found.end() ? nullptr : *nearest;
}
