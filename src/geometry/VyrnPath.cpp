// Building, walking and copying of sub-paths, and their boxes.
#include "geometry/VyrnPath.h"

#include <algorithm>
#include <ranges>

#include "geometry/VyrnPathList.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

// Both coordinates at once: boxes are measured after every transform.
using Pair [[gnu::vector_size(16)]] = double;
Pair Load(const Point& point) { return Pair{point.x, point.y}; }

struct Extent {
  Pair low, high;

  void Include(Pair p) {
    low = p < low ? p : low;
    high = p > high ? p : high;
  }
  CZR_DoubleRect ToRect() const { return {low[0], low[1], high[0], high[1]}; }
};

void IncludeCurves(CZR_DoubleRect& box, SegmentRange segments, Point CZR_VyrnPathPoint::*at) {
  for (const PathSegment& segment : segments) {
    if (!segment.IsCurve()) continue;
    const Point &p1 = segment.control1->*at, &p2 = segment.control2->*at;
    if (box.Contains(p1) && box.Contains(p2)) continue;
    box.Include(CZR_CubicBezier{segment.start->*at, p1, p2, segment.end->*at}.GetBounds());
  }
}

struct Boxes {
  CZR_DoubleRect nodes, curves;
};

// The box of the anchors comes first: then few curves need their extremes solved.
Boxes Measure(std::span<CZR_VyrnPathPoint* const> points, Point CZR_VyrnPathPoint::*at) {
  const auto anchor = std::ranges::find_if(points, &CZR_VyrnPathPoint::IsAnchor);
  if (anchor == points.end()) return {};
  const Point& start = (*anchor)->*at;
  Extent nodes{Load(start), Load(start)};
  Extent anchors = nodes;
  for (const CZR_VyrnPathPoint* node : points) {
    const Point& position = node->*at;
    nodes.Include(Load(position));
    anchors.Include(Load(node->IsAnchor() ? position : start));
  }
  Boxes boxes{nodes.ToRect(), anchors.ToRect()};
  if (boxes.nodes != boxes.curves) IncludeCurves(boxes.curves, SegmentRange(points), at);
  return boxes;
}

}  // namespace

SegmentRange::SegmentRange(std::span<CZR_VyrnPathPoint* const> points)
    : first_(points.data()), end_(points.data() + points.size()) {
  while (first_ != end_ && (*first_)->IsControlPoint()) ++first_;
  if (first_ != end_) ++first_;
}

CZR_VyrnPathPoint& CZR_VyrnPath::Append(double x, double y, PointKind pointKind, NodeType type) {
  auto* node = new CZR_VyrnPathPoint(this, pointKind, type, {x, y});
  CZR_DoubleRect box{x, y, x, y};
  if (points_.empty()) {
    points_.reserve(8);
  } else {
    node->previous_ = points_.back();
    node->previous_->next_ = node;
    box.Include(nodeBounds_);
  }
  nodeBounds_ = curveBounds_ = box;
  points_.push_back(node);
  return *node;
}

void CZR_VyrnPath::CurveTo(double x1, double y1, double x2, double y2, double x3, double y3) {
  if (points_.empty()) return;
  Append(x1, y1, PointKind::Control);
  Append(x2, y2, PointKind::Control);
  Append(x3, y3);
}

void CZR_VyrnPath::QuadCurveTo(double cx, double cy, double x, double y) {
  if (points_.empty()) return;
  const auto curve = CZR_CubicBezier::FromQuadratic(points_.back()->position, {cx, cy}, {x, y});
  CurveTo(curve.control1.x, curve.control1.y, curve.control2.x, curve.control2.y, x, y);
}

void CZR_VyrnPath::AddEllipse(const CZR_DoubleRect& rect) {
  const auto [x, y] = rect.Center();
  const double kx = kQuarterCircleHandle * rect.Width() / 2;
  const double ky = kQuarterCircleHandle * rect.Height() / 2;
  MoveTo(rect.left, y);
  CurveTo(rect.left, y - ky, x - kx, rect.top, x, rect.top);
  CurveTo(x + kx, rect.top, rect.right, y - ky, rect.right, y);
  CurveTo(rect.right, y + ky, x + kx, rect.bottom, x, rect.bottom);
  CurveTo(x - kx, rect.bottom, rect.left, y + ky, rect.left, y);
}

void CZR_VyrnPath::AddCircle(const CZR_DoubleRect& rect) {
  const double radius = rect.Width() / 2;
  const double y = rect.Center().y;
  AddEllipse({rect.left, y - radius, rect.right, y + radius});
}

CZR_VyrnPathPoint* CZR_VyrnPath::GetAnchor(std::size_t n) const {
  for (CZR_VyrnPathPoint* node : points_) {
    if (node->IsAnchor() && n-- == 0) return node;
  }
  return nullptr;
}

CZR_VyrnPathPoint* CZR_VyrnPath::GetAnchorFromEnd(std::size_t n) const {
  for (CZR_VyrnPathPoint* node : points_ | std::views::reverse) {
    if (node->IsAnchor() && n-- == 0) return node;
  }
  return nullptr;
}

std::size_t CZR_VyrnPath::GetNodeCount() const {
  const std::size_t anchors = std::ranges::count_if(points_, &CZR_VyrnPathPoint::IsAnchor);
  return anchors - (closed_ && anchors > 0);
}

bool CZR_VyrnPath::HasOneAnchorAtMost() const { return points_.size() < 2 || GetNodeCount() < 2; }

std::unique_ptr<CZR_VyrnPath> CZR_VyrnPath::Clone(PathPositions positions) const {
  auto copy = std::make_unique<CZR_VyrnPath>();
  copy->points_.reserve(points_.size());
  for (const CZR_VyrnPathPoint* source : points_) {
    auto* node = new CZR_VyrnPathPoint(copy.get(), source->kind_, source->type_, source->position);
    if (positions != PathPositions::Current) node->original = source->original;
    if (positions == PathPositions::Original) node->position = source->original;
    node->shown = source->shown;
    copy->points_.push_back(node);
  }
  copy->Relink();
  copy->pierce = pierce;
  copy->kind = kind;
  copy->closed_ = closed_;
  copy->nodeBounds_ = nodeBounds_;
  copy->curveBounds_ = curveBounds_;
  if (positions == PathPositions::Original) copy->RecomputeBounds();
  return copy;
}

void CZR_VyrnPath::MovePointsTo(CZR_VyrnPath& target) {
  if (&target == this) return;
  target.DeletePoints();
  target.points_.swap(points_);
  for (CZR_VyrnPathPoint* node : target.points_) node->path_ = &target;
  penNode_ = previousPenNode_ = nullptr;
}

void CZR_VyrnPath::DeletePoints() {
  // From the last to the first: the pool gives them out again in the order of memory.
  for (CZR_VyrnPathPoint* node : points_ | std::views::reverse) Destroy(node);
  points_.clear();
}

void CZR_VyrnPath::DropLeadingControlPoints() {
  if (points_.empty() || points_.front()->IsAnchor()) return;
  DropPoints(0, std::ranges::find_if(points_, &CZR_VyrnPathPoint::IsAnchor) - points_.begin());
}

void CZR_VyrnPath::DeselectAllPoints() {
  for (CZR_VyrnPathPoint* node : points_) node->selected = false;
}

void CZR_VyrnPath::Relink() {
  CZR_VyrnPathPoint* previous = nullptr;
  for (CZR_VyrnPathPoint* node : points_) {
    node->previous_ = previous;
    if (previous) previous->next_ = node;
    previous = node;
  }
  if (previous) previous->next_ = nullptr;
}

CZR_DoubleRect CZR_VyrnPath::GetOriginalBounds() const { return Measure(points_, &CZR_VyrnPathPoint::original).curves; }

void CZR_VyrnPath::RecomputeBounds() {
  const Boxes boxes = Measure(points_, &CZR_VyrnPathPoint::position);
  nodeBounds_ = boxes.nodes;
  curveBounds_ = boxes.curves;
}

void CZR_VyrnPath::UpdateBoundsAndNotify() {
  RecomputeBounds();
  if (list_) list_->UpdateBoundsAndNotify();
}
