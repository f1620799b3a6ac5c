// A sub-path under the pen: a click places a node, a drag pulls out its handles, a click near the start closes it.

#include "geometry/Lines.h"
#include "geometry/VyrnPath.h"

void CZR_VyrnPath::SetPenNode(CZR_VyrnPathPoint* node) {
  if (penNode_) penNode_->floating = false;
  penNode_ = node;
  if (penNode_) penNode_->floating = true;
}

void CZR_VyrnPath::DropPointsAfterPenNode() {
  if (!penNode_) return;
  const std::size_t end = IndexOf(*penNode_) + 1;
  DropPoints(end, points_.size() - end);
}

void CZR_VyrnPath::BeginPenPath(double x, double y) {
  AddPoint({x, y}, PointKind::Anchor, NodeType::Symmetric);
  PenAppendCurve({x, y}, {x, y}, {x, y});
  previousPenNode_ = nullptr;
  SetPenNode(points_.back());
}

void CZR_VyrnPath::BeginPenPathAt(bool noHandles, double x, double y) {
  previousPenNode_ = nullptr;
  SetPenNode(&AddPoint({x, y}, PointKind::Anchor, NodeType::Smooth));
  if (!noHandles) {
    AddPoint({x, y}, PointKind::Control);
    AddPoint({x, y}, PointKind::Control);
  }
  AddPoint({x, y}, PointKind::Anchor, NodeType::Smooth);
}

void CZR_VyrnPath::PenAppendCurve(Point control1, Point control2, Point end) {
  if (penNode_) penNode_->floating = false;
  AddPoint(control1, PointKind::Control);
  AddPoint(control2, PointKind::Control);
  AddPoint(end, PointKind::Anchor, NodeType::Symmetric);
}

void CZR_VyrnPath::PenStartSegment(bool trim, double x, double y) {
  if (trim && penNode_) {
    DropPointsAfterPenNode();
    penNode_->SetNodeType(NodeType::Cusp);
  }
  SetPenNode(GetLastPoint());
  if (!penNode_) return;
  const CZR_VyrnPathPoint* handle = penNode_->GetIncomingHandle();
  const bool mirrors = penNode_->GetNodeType() == NodeType::Symmetric && handle;
  AddPoint(mirrors ? penNode_->position * 2 - handle->position : Point{x, y}, PointKind::Control);
  AddPoint({x, y}, PointKind::Control);
  AddPoint({x, y}, PointKind::Anchor, NodeType::Symmetric);
}

void CZR_VyrnPath::PenAddNode(bool smooth, double x, double y) {
  previousPenNode_ = penNode_;
  SetPenNode(GetLastPoint());
  if (!penNode_) return;
  const Point pointer{x, y}, node = penNode_->position;
  CZR_VyrnPathPoint* handle = penNode_->GetIncomingHandle();
  if (smooth) {
    penNode_->SetNodeType(NodeType::Smooth);
    if (previousPenNode_ && handle) {  // it points away from the new node
      handle->Place(ZR_PointAlong(pointer, node, node, ZR_Distance(node, previousPenNode_->position) / 3));
    }
  } else {
    const bool mirrors = penNode_->GetNodeType() == NodeType::Smooth && handle;
    AddPoint(mirrors ? node * 2 - handle->position : pointer, PointKind::Control);
    AddPoint(pointer, PointKind::Control);
  }
  AddPoint(pointer, PointKind::Anchor, NodeType::Smooth);
}

void CZR_VyrnPath::PenDragSegmentEnd(bool adjust, double x, double y) {
  const std::size_t count = points_.size();
  if (count < 3) return;
  const Point pointer{x, y};
  points_[count - 1]->Place(pointer);
  points_[count - 2]->Place(pointer);
  CZR_VyrnPathPoint* outgoing = points_[count - 3];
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
  if (!penNode_) return;
  const Point by{dx, dy};
  for (CZR_VyrnPathPoint* node : {penNode_->GetIncomingHandle(), penNode_, penNode_->GetOutgoingHandle()}) {
    if (node) node->Place(node->original + by);
  }
  UpdateBoundsAndNotify();
}

CZR_VyrnPathPoint* CZR_VyrnPath::PenCommitNode(bool keep, bool close) {
  if (!penNode_) return nullptr;
  const std::size_t count = points_.size(), pen = IndexOf(*penNode_);
  if (!keep && count >= 5 && pen >= 3 && points_[pen - 1]->IsControlPoint()) {
    const bool isStraight = ZR_IsNear(points_[pen - 2]->position, points_[pen - 3]->position, 1) &&
                            ZR_IsNear(points_[pen - 1]->position, penNode_->position, 1);
    if (isStraight) DropPoints(pen - 2, 2);
  }
  if (close && count >= 7 && ZR_IsNear(points_.front()->original, penNode_->original, 10)) {
    closed_ = true;
    FinishPenPath(true);
    return nullptr;
  }
  RecomputeBounds();
  return penNode_;
}

void CZR_VyrnPath::PenDropStart() {
  if (points_.size() > 3 && points_[1]->IsControlPoint()) DropPoints(0, 3);
}

void CZR_VyrnPath::FinishPenPath(bool trim) {
  if (trim) {
    DropPointsAfterPenNode();
    if (closed_ && !points_.empty()) GetAnchorFromEnd(0)->PlaceOn(*GetAnchor(0));
  }
  SetPenNode(nullptr);
  RecomputeBounds();
}
