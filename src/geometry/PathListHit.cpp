// Which sub-paths lie inside others, and what of a path list lies at a point.
#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "geometry/Lines.h"
#include "geometry/VyrnPathList.h"

// Sorts the sub-paths of a list into outer and inner ones, and answers what lies at a point: the
// fill, an outline or a node. The marks are worked out lazily: while the stale flag is set, the
// next query that needs them compares boxes first and flattened polygons after that, then stores
// the result in the sub-paths themselves. Queries that skip inner paths go through IsInner, which
// brings the marks up to date. Hits on outlines pass from path to path with a shrinking limit, and
// both searches for a single node choose from what CollectPointsInRect gathers.
void CZR_VyrnPathList::MarkInnerPaths() const {
  if (!std::exchange(m_innerMarksStale, false)) return;
  for (const auto& path : m_paths) path->kind = PathKind::Outer;
  if (m_paths.size() == 1) {
    m_paths.front()->kind = PathKind::Only;
    return;
  }
  // From left to right: what lies inside a sub-path begins right of its left edge, give or take the slack of
  // MayContain.
  constexpr double kSlack = 20;
  struct Outline {
    CZR_VyrnPath* path;
    std::vector<Point> polygon{};
  };
  std::vector<Outline> outlines;
  for (const auto& path : m_paths) outlines.push_back({path.get()});
  const auto left = [](const Outline& outline) { return outline.path->GetCurveBounds().left; };
  // The binary search below relies on this order by left edge.
  std::ranges::sort(outlines, {}, left);
  const auto polygonOf = [](Outline& outline) -> const std::vector<Point>& {
    // Flattened on first use, since many sub-paths are ruled out by their boxes and never need a
    // polygon.
    if (outline.polygon.empty()) outline.polygon = outline.path->Flatten({});
    return outline.polygon;
  };
  for (Outline& outer : outlines) {
    const CZR_DoubleRect& box = outer.path->GetCurveBounds();
    // Starts at the first left edge not below box.left - 20 and stops past box.right + 20; what
    // begins further right cannot pass MayContain.
    for (auto inner = std::ranges::lower_bound(outlines, box.left - kSlack, {}, left);
         inner != outlines.end() && left(*inner) <= box.right + kSlack; ++inner) {
      if (inner->path == outer.path || inner->path->kind == PathKind::Inner) continue;
      if (!outer.path->MayContain(*inner->path)) continue;
      if (ZR_PolygonContains(polygonOf(outer), polygonOf(*inner))) inner->path->kind = PathKind::Inner;
    }
  }
}

// The path must belong to this list, because only the list's own sub-paths are marked here.
bool CZR_VyrnPathList::IsInner(const CZR_VyrnPath& path) const {
  MarkInnerPaths();
  return path.kind == PathKind::Inner;
}

// The order matters: marks first, then the pen pointer while its path still exists, then the
// erasure, and last the bounds, which must no longer count the erased paths.
void CZR_VyrnPathList::RemoveInnerPaths() {
  MarkInnerPaths();
  if (m_penPath && m_penPath->kind == PathKind::Inner) m_penPath = nullptr;
  std::erase_if(m_paths, [](const auto& path) { return path->kind == PathKind::Inner; });
  UniteBounds();
}

bool CZR_VyrnPathList::HitTest(Point at, double tolerance, PathHitFlags flags) const {
  int winding = 0;
  const bool isFilled = !HasAny(flags, PathHitFlags::OutlineOnly);
  for (const auto& path : m_paths) {
    if (HasAny(flags, PathHitFlags::SkipInner) && IsInner(*path)) continue;
    // An open path with OpenFilled adds to the winding and still has its outline tested below.
    if (isFilled && (path->IsClosed() || HasAny(flags, PathHitFlags::OpenFilled))) winding += path->GetWinding(at);
    if (!(isFilled && path->IsClosed()) && path->FindNearestHit(at, tolerance)) return true;
  }
  // An outer path and a hole of opposite direction sum to 0 inside the hole, so neither rule
  // reports a hit there.
  return HasAny(flags, PathHitFlags::Winding) ? winding != 0 : winding % 2 != 0;
}

bool CZR_VyrnPathList::HitOutline(Point at, double tolerance, double zoom, PathHitFlags flags) const {
  // The factor is 1 at zoom 1, so the reach does not jump there; at zoom 0.25 it is 1.75.
  return FindNearestHit(at, zoom < 1 ? tolerance * (2 - zoom) : tolerance, flags).has_value();
}

std::optional<CZR_VyrnPathHit> CZR_VyrnPathList::FindNearestHit(Point at, double within, PathHitFlags flags) const {
  std::optional<CZR_VyrnPathHit> best;
  for (const auto& path : m_paths) {
    if (HasAny(flags, PathHitFlags::SkipInner) && IsInner(*path)) continue;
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
  if (HasAny(flags, PointSearch::WhileDrawing)) return !node.floating;
  // Anchors pass whether selected or not; SelectedHandles holds back only the handles that are not
  // selected.
  return node.IsAnchor() || node.selected || !HasAny(flags, PointSearch::SelectedHandles);
}

// The result follows the order of the paths and of the nodes in them. The pointers are borrowed:
// deleting a node or its path leaves them dangling.
std::vector<CZR_VyrnPathPoint*> CZR_VyrnPathList::CollectPointsInRect(const CZR_DoubleRect& rect,
                                                                      PointSearch flags) const {
  std::vector<CZR_VyrnPathPoint*> found;
  for (const auto& path : m_paths) {
    // While the pen tool draws a path, its newest nodes lie outside the path's box.
    if (path.get() != m_penPath && !path->GetNodeBounds().Overlaps(rect)) continue;
    if (HasAny(flags, PointSearch::SkipInner) && IsInner(*path)) continue;
    for (CZR_VyrnPathPoint* node : path->GetPoints()) {
      if (!node->IsInRect(rect) || !IsWanted(*node, flags)) continue;
      if (path->IsClosed() && node->IsFirst()) continue;
      if (HasAny(flags, PointSearch::SkipLast) && node->IsLast()) continue;
      found.push_back(node);
    }
  }
  return found;
}

// Takes the first node in list order within 3 units each way, which need not be the nearest.
CZR_VyrnPathPoint* CZR_VyrnPathList::FindPointAt(Point at, PointSearch flags) const {
  const auto found = CollectPointsInRect({at.x - 3, at.y - 3, at.x + 3, at.y + 3}, flags);
  return found.empty() ? nullptr : found.front();
}

CZR_VyrnPathPoint* CZR_VyrnPathList::FindNearestPoint(Point at, PointSearch flags, double within) const {
  const auto found = CollectPointsInRect({at.x - within, at.y - within, at.x + within, at.y + within}, flags);
  // Of equally near nodes the first listed one wins; an empty list yields its end, hence null.
  const auto nearest = std::ranges::min_element(
      found, {}, [at](const CZR_VyrnPathPoint* node) { return ZR_Distance(at, node->position); });
  return nearest == found.end() ? nullptr : *nearest;
}
