// A sub-path under the pen: a click places a node, a drag pulls out its handles, a click near the start closes it. Then
// the path list, which knows the sub-path that is drawn, and tells its owner.
#include <utility>

#include "geometry/Lines.h"
#include "geometry/VyrnPathList.h"

void CZR_VyrnPath::SetPenNode(CZR_VyrnPathPoint* node) {
  if (m_penNode) m_penNode->floating = false;
  m_penNode = node;
  if (m_penNode) m_penNode->floating = true;
}

void CZR_VyrnPath::DropPointsAfterPenNode() {
  if (!m_penNode) return;
  const std::size_t end = IndexOf(*m_penNode) + 1;
  DropPoints(end, m_points.size() - end);
}

void CZR_VyrnPath::BeginPenPath(double x, double y) {
  AddPoint({x, y}, PointKind::Anchor, NodeType::Symmetric);
  PenAppendCurve({x, y}, {x, y}, {x, y});
  SetPenNode(m_points.back());
}

void CZR_VyrnPath::BeginPenPathAt(bool byLine, double x, double y) {
  SetPenNode(&AddPoint({x, y}, PointKind::Anchor, NodeType::Smooth));
  if (!byLine) {
    AddPoint({x, y}, PointKind::Control);
    AddPoint({x, y}, PointKind::Control);
  }
  AddPoint({x, y}, PointKind::Anchor, NodeType::Smooth);
}

void CZR_VyrnPath::PenAppendCurve(Point control1, Point control2, Point end) {
  if (m_penNode) m_penNode->floating = false;
  AddPoint(control1, PointKind::Control);
  AddPoint(control2, PointKind::Control);
  AddPoint(end, PointKind::Anchor, NodeType::Symmetric);
}

void CZR_VyrnPath::PenStartSegment(bool trim, double x, double y) {
  if (trim && m_penNode) {
    DropPointsAfterPenNode();
    m_penNode->SetNodeType(NodeType::Cusp);
  }
  SetPenNode(GetLastPoint());
  if (!m_penNode) return;
  const CZR_VyrnPathPoint* handle = m_penNode->GetIncomingHandle();
  const bool mirrors = m_penNode->GetNodeType() == NodeType::Symmetric && handle;
  AddPoint(mirrors ? m_penNode->position * 2 - handle->position : Point{x, y}, PointKind::Control);
  AddPoint({x, y}, PointKind::Control);
  AddPoint({x, y}, PointKind::Anchor, NodeType::Symmetric);
}

void CZR_VyrnPath::PenAddNode(bool byLine, double x, double y) {
  SetPenNode(GetLastPoint());
  if (!m_penNode) return;
  const Point pointer{x, y}, node = m_penNode->position;
  const CZR_VyrnPathPoint* const before = m_penNode->GetPreviousAnchor();
  CZR_VyrnPathPoint* const handle = m_penNode->GetIncomingHandle();
  if (byLine) {
    m_penNode->SetNodeType(NodeType::Smooth);
    if (before && handle) {  // the handle points away from the new node
      handle->Place(ZR_PointAlong(pointer, node, node, ZR_Distance(node, before->position) / 3));
    }
  } else {
    // The curve goes on smoothly if its first handle lies opposite to the last one.
    const bool mirrors = m_penNode->GetNodeType() == NodeType::Smooth && handle;
    AddPoint(mirrors ? node * 2 - handle->position : pointer, PointKind::Control);
    AddPoint(pointer, PointKind::Control);
  }
  AddPoint(pointer, PointKind::Anchor, NodeType::Smooth);
}

void CZR_VyrnPath::PenDragSegmentEnd(bool adjust, double x, double y) {
  const std::size_t count = m_points.size();
  if (count < 3) return;
  const Point pointer{x, y};
  m_points[count - 1]->Place(pointer);
  m_points[count - 2]->Place(pointer);
  CZR_VyrnPathPoint* outgoing = m_points[count - 3];
  if (!adjust || outgoing->IsAnchor()) return;
  outgoing->Place(pointer);
  const CZR_VyrnPathPoint* anchor = outgoing->GetPrevious();
  CZR_VyrnPathPoint* incoming = anchor && anchor->IsAnchor() ? anchor->GetIncomingHandle() : nullptr;
  if (!incoming) return;
  // The handle on the other side stays in line; that of a smooth node keeps its length.
  const Point node = anchor->position;
  if (anchor->GetNodeType() == NodeType::Symmetric) incoming->Place(node * 2 - pointer);
  if (anchor->GetNodeType() == NodeType::Smooth && pointer != node) {
    incoming->Place(ZR_PointAlong(pointer, node, node, ZR_Distance(incoming->position, node)));
  }
}

void CZR_VyrnPath::PenMoveNode(double dx, double dy) {
  if (!m_penNode) return;
  const Point by{dx, dy};
  for (CZR_VyrnPathPoint* node : {m_penNode->GetIncomingHandle(), m_penNode, m_penNode->GetOutgoingHandle()}) {
    if (node) node->Place(node->original + by);
  }
  UpdateBoundsAndNotify();
}

CZR_VyrnPathPoint* CZR_VyrnPath::PenCommitNode(bool keep, bool close) {
  if (!m_penNode) return nullptr;
  const std::size_t count = m_points.size(), pen = IndexOf(*m_penNode);
  if (!keep && count >= 5 && pen >= 3 && m_points[pen - 1]->IsControlPoint()) {
    const bool isStraight = ZR_IsNear(m_points[pen - 2]->position, m_points[pen - 3]->position, 1) &&
                            ZR_IsNear(m_points[pen - 1]->position, m_penNode->position, 1);
    if (isStraight) DropPoints(pen - 2, 2);
  }
  if (close && count >= 7 && ZR_IsNear(m_points.front()->original, m_penNode->original, 10)) {
    m_closed = true;
    FinishPenPath(true);
    return nullptr;
  }
  RecomputeBounds();
  return m_penNode;
}

void CZR_VyrnPath::PenDropStart() {
  if (m_points.size() > 3 && m_points[1]->IsControlPoint()) DropPoints(0, 3);
}

void CZR_VyrnPath::FinishPenPath(bool trim) {
  if (trim) {
    DropPointsAfterPenNode();
    if (m_closed && !m_points.empty()) GetAnchorFromEnd(0)->PlaceOn(*GetAnchor(0));
  }
  SetPenNode(nullptr);
  RecomputeBounds();
}

CZR_VyrnPath& CZR_VyrnPathList::AddPenPath() {
  FinishPenPath(PenEnd::Trim);
  m_penPath = &AddPath(std::make_unique<CZR_VyrnPath>());
  return *m_penPath;
}

void CZR_VyrnPathList::BeginPenPath(double x, double y) {
  AddPenPath().BeginPenPath(x, y);
  UniteBounds();
}

void CZR_VyrnPathList::BeginPenPathAt(bool byLine, double x, double y) {
  AddPenPath().BeginPenPathAt(byLine, x, y);
  UniteBounds();
}

void CZR_VyrnPathList::PenAddNode(bool byLine, double x, double y) {
  if (!m_penPath) return BeginPenPathAt(byLine, x, y);
  m_penPath->PenAddNode(byLine, x, y);
}

bool CZR_VyrnPathList::PenCommitNode(bool keep, bool close) {
  if (!m_penPath) return false;
  const bool closed = !m_penPath->PenCommitNode(keep, close);
  if (closed) m_penPath = nullptr;
  UniteBounds();
  TellOwner();
  return closed;
}

void CZR_VyrnPathList::FinishPenPath(PenEnd end) {
  if (!m_penPath) return;
  CZR_VyrnPath& path = *std::exchange(m_penPath, nullptr);
  path.FinishPenPath(end != PenEnd::Keep);
  if (end == PenEnd::Close) path.Close();
  UniteBounds();
  TellOwner();
}

std::optional<ReopenedCurve> CZR_VyrnPathList::ReopenLastCurve() {
  CZR_VyrnPath* path = GetPath(0);
  const CZR_VyrnPathPoint* end = path ? path->GetLastPoint() : nullptr;
  const CZR_VyrnPathPoint* control2 = end ? end->GetIncomingHandle() : nullptr;
  const CZR_VyrnPathPoint* control1 = control2 ? control2->GetIncomingHandle() : nullptr;
  if (!control1 || control1->IsFirst()) return std::nullopt;
  const ReopenedCurve curve{control1->position, control2->position, end->position};
  m_penPath = path;
  path->SetPenNode(control1->GetPrevious());
  path->RemoveLastSegment();
  return curve;
}

bool CZR_VyrnPathList::PenAppendCurve(Point control1, Point control2, Point end) {
  CZR_VyrnPath* path = GetPath(0);
  if (!path || path->GetPoints().empty()) return false;
  m_penPath = path;
  path->PenAppendCurve(control1, control2, end);
  return true;
}

bool CZR_VyrnPathList::ContinueFromNode(CZR_VyrnPathPoint& node, bool add) {
  if (node.GetPath()->GetList() != this) return false;
  m_penPath = node.GetPath();
  if (node.IsFirst() && !node.IsLast()) m_penPath->Reverse();
  m_penPath->SetPenNode(&node);
  if (add) m_penPath->PenStartSegment(false, node.position.x, node.position.y);
  return true;
}
