// Building, copying and moving of sub-paths, and their boxes.
#include "geometry/VyrnPath.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "geometry/Boxes.h"
#include "geometry/VyrnPathList.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

struct Boxes {
  CZR_DoubleRect nodes, curves;
};

// The box of the anchors comes first: then few curves need their extremes solved.
Boxes Measure(const CZR_VyrnPath& path, Point CZR_VyrnPathPoint::*at) {
  const CZR_VyrnPathPoint* const first = path.GetAnchor(0);
  if (!first) return {};
  Boxes boxes{ZR_BoxBetween(first->*at, first->*at), ZR_BoxBetween(first->*at, first->*at)};
  for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
    boxes.nodes.Include(node->*at);
    if (node->IsAnchor()) boxes.curves.Include(node->*at);
  }
  if (boxes.nodes == boxes.curves) return boxes;
  for (const auto& [start, control1, control2, end] : path.GetSegments()) {
    if (!control1 || (boxes.curves.Contains(control1->*at) && boxes.curves.Contains(control2->*at))) continue;
    boxes.curves.Include(CZR_CubicBezier{start->*at, control1->*at, control2->*at, end->*at}.GetBounds());
  }
  return boxes;
}

}  // namespace

CZR_CubicBezier PathSegment::GetCurve() const {
  return {start->position, control1->position, control2->position, end->position};
}

CZR_VyrnPathPoint& CZR_VyrnPath::Append(double x, double y, PointKind pointKind, NodeType type) {
  auto* node = new CZR_VyrnPathPoint(this, pointKind, type, {x, y});
  CZR_DoubleRect box{x, y, x, y};
  if (m_points.empty()) {
    m_points.reserve(4);  // enough for a single curve: there may be very many such paths
  } else {
    node->m_previous = m_points.back();
    node->m_previous->m_next = node;
    box.Include(m_nodeBounds);
  }
  m_nodeBounds = m_curveBounds = box;
  m_points.push_back(node);
  return *node;
}

void CZR_VyrnPath::CurveTo(double x1, double y1, double x2, double y2, double x3, double y3) {
  if (m_points.empty()) return;
  Append(x1, y1, PointKind::Control);
  Append(x2, y2, PointKind::Control);
  Append(x3, y3);
}

void CZR_VyrnPath::QuadCurveTo(double cx, double cy, double x, double y) {
  if (m_points.empty()) return;
  const auto curve = CZR_CubicBezier::FromQuadratic(m_points.back()->position, {cx, cy}, {x, y});
  CurveTo(curve.control1.x, curve.control1.y, curve.control2.x, curve.control2.y, x, y);
}

CZR_VyrnPathPoint* CZR_VyrnPath::GetAnchor(std::size_t n) const {
  for (CZR_VyrnPathPoint* node : m_points) {
    if (node->IsAnchor() && n-- == 0) return node;
  }
  return nullptr;
}

CZR_VyrnPathPoint* CZR_VyrnPath::GetAnchorFromEnd(std::size_t n) const {
  for (CZR_VyrnPathPoint* node : m_points | std::views::reverse) {
    if (node->IsAnchor() && n-- == 0) return node;
  }
  return nullptr;
}

std::size_t CZR_VyrnPath::GetNodeCount() const {
  const std::size_t anchors = std::ranges::count_if(m_points, &CZR_VyrnPathPoint::IsAnchor);
  return anchors - (m_closed && anchors > 0);
}

bool CZR_VyrnPath::HasOneAnchorAtMost() const { return m_points.size() < 2 || GetNodeCount() < 2; }

std::unique_ptr<CZR_VyrnPath> CZR_VyrnPath::Clone(PathPositions positions) const {
  auto copy = std::make_unique<CZR_VyrnPath>();
  copy->m_points.reserve(m_points.size());
  for (const CZR_VyrnPathPoint* source : m_points) {
    auto* node = new CZR_VyrnPathPoint(copy.get(), source->m_kind, source->m_type, source->position);
    if (positions != PathPositions::Current) node->original = source->original;
    if (positions == PathPositions::Original) node->position = source->original;
    node->shown = source->shown;
    copy->m_points.push_back(node);
  }
  copy->Relink();
  copy->pierce = pierce;
  copy->kind = kind;
  copy->m_closed = m_closed;
  copy->m_nodeBounds = m_nodeBounds;
  copy->m_curveBounds = m_curveBounds;
  if (positions == PathPositions::Original) copy->RecomputeBounds();
  return copy;
}

void CZR_VyrnPath::MovePointsTo(CZR_VyrnPath& target) {
  if (&target == this) return;
  target.DeletePoints();
  target.m_points.swap(m_points);
  for (CZR_VyrnPathPoint* node : target.m_points) node->m_path = &target;
  m_penNode = nullptr;
}

void CZR_VyrnPath::DeletePoints() {
  // Nodes are destroyed from the last to the first, so that the pool gives them out again in the order of memory.
  for (CZR_VyrnPathPoint* node : m_points | std::views::reverse) Destroy(node);
  m_points.clear();
}

void CZR_VyrnPath::DropLeadingControlPoints() {
  if (m_points.empty() || m_points.front()->IsAnchor()) return;
  DropPoints(0, std::ranges::find_if(m_points, &CZR_VyrnPathPoint::IsAnchor) - m_points.begin());
}

void CZR_VyrnPath::DeselectAllPoints() {
  for (CZR_VyrnPathPoint* node : m_points) node->selected = false;
}

void CZR_VyrnPath::Relink() {
  CZR_VyrnPathPoint* previous = nullptr;
  for (CZR_VyrnPathPoint* node : m_points) {
    node->m_previous = previous;
    if (previous) previous->m_next = node;
    previous = node;
  }
  if (previous) previous->m_next = nullptr;
}

void CZR_VyrnPath::Translate(double dx, double dy) {
  const Point by{dx, dy};
  for (CZR_VyrnPathPoint* node : m_points) {
    node->position = node->position + by;
    node->original = node->original + by;
  }
  for (CZR_DoubleRect* box : {&m_nodeBounds, &m_curveBounds}) *box = ZR_MovedBox(*box, by);
}

void CZR_VyrnPath::CommitPositions() {
  for (CZR_VyrnPathPoint* node : m_points) node->original = node->position;
}

void CZR_VyrnPath::TransformOriginals(const CZR_Matrix& matrix) {
  MapPoints([matrix](Point p) { return matrix.TransformPoint(p); });
  CommitPositions();
}

void CZR_VyrnPath::TransformFromOriginals(const CZR_Matrix& matrix) {
  const auto withoutDust = [](double value) { return std::abs(value) < 1e-5 ? 0 : value; };
  MapPoints([&](Point p) {
    const Point at = matrix.TransformPoint(p);
    return Point{withoutDust(at.x), withoutDust(at.y)};
  });
}

CZR_DoubleRect CZR_VyrnPath::GetOriginalBounds() const { return Measure(*this, &CZR_VyrnPathPoint::original).curves; }

void CZR_VyrnPath::RecomputeBounds() {
  const Boxes boxes = Measure(*this, &CZR_VyrnPathPoint::position);
  m_nodeBounds = boxes.nodes;
  m_curveBounds = boxes.curves;
}

void CZR_VyrnPath::UpdateBoundsAndNotify() {
  RecomputeBounds();
  if (m_list) m_list->UpdateBoundsAndNotify();
}
