// Turning a node into a cusp, a corner, or a smooth or symmetric one: its handles follow.
#include "geometry/Lines.h"
#include "geometry/VyrnPath.h"
#include "geometry/VyrnPathList.h"

// Whether the curves on both sides of a node may touch an edge of the outline's box; their handles hold them. Of a long
// outline few do, and to measure it anew for each of its nodes took minutes.
static bool MayShapeBox(const CZR_VyrnPath& path, const CZR_VyrnPathPoint& incoming,
                        const CZR_VyrnPathPoint& outgoing) {
  if (path.GetPointCount() < 1'000) return true;
  const CZR_DoubleRect& box = path.GetCurveBounds();
  const auto isInside = [&box](const CZR_VyrnPathPoint& node) {
    const Point at = node.position;
    return at.x > box.left && at.x < box.right && at.y > box.top && at.y < box.bottom;
  };
  const CZR_VyrnPathPoint *first = incoming.GetPreviousAnchor(), *last = outgoing.GetNextAnchor();
  for (const CZR_VyrnPathPoint* node = &incoming; node; node = node == first ? nullptr : node->GetPrevious())
    if (!isInside(*node)) return true;
  for (const CZR_VyrnPathPoint* node = &outgoing; node; node = node == last ? nullptr : node->GetNext())
    if (!isInside(*node)) return true;
  return false;
}

// Makes a curve of the line that ends in that node. The handles lie that part of the way from their nodes.
void CZR_VyrnPath::BendLine(CZR_VyrnPathPoint& end, double part) {
  const Point from = end.m_previous->position, to = end.position;
  const std::size_t index = IndexOf(end);
  InsertPoint(index, ZR_Lerp(from, to, part), PointKind::Control);
  InsertPoint(index + 1, ZR_Lerp(to, from, part), PointKind::Control);
}

// Both handles on one line. One that is there leads; without any, the chord between the neighbours gives the direction.
void CZR_VyrnPath::AlignHandles(CZR_VyrnPathPoint& incoming, CZR_VyrnPathPoint& outgoing, bool symmetric) {
  const CZR_VyrnPathPoint *anchorBefore = incoming.GetPreviousAnchor(), *anchorAfter = outgoing.GetNextAnchor();
  if (!anchorBefore || !anchorAfter) return;
  const Point node = incoming.position, before = anchorBefore->position, after = anchorAfter->position;
  const bool wasLineBefore = incoming.m_previous->IsAnchor(), wasLineAfter = outgoing.m_next->IsAnchor();
  if (wasLineBefore) BendLine(incoming, 0);
  if (wasLineAfter) BendLine(*outgoing.m_next, 0);
  CZR_VyrnPathPoint &in = *incoming.m_previous, &out = *outgoing.m_next;
  if (!wasLineBefore && in.position != node) {
    const bool keepsLength = !symmetric && !wasLineAfter;
    const double length = ZR_Distance(keepsLength ? out.position : in.position, node);
    out.Place(ZR_PointAlong(in.position, node, node, length));
  } else if (wasLineBefore && !wasLineAfter && out.position != node) {
    in.Place(node * 2 - out.position);
  } else {
    const double length = ZR_Distance(before, node) / 3;
    in.Place(ZR_PointAlong(after, before, node, length));
    out.Place(ZR_PointAlong(before, after, node, symmetric ? length : ZR_Distance(after, node) / 3));
  }
}

bool CZR_VyrnPath::ConvertNode(CZR_VyrnPathPoint& node, NodeType type) {
  if (node.m_path != this || !node.IsAnchor() || m_points.size() < 3) return false;
  // Where a closed sub-path meets itself, two nodes are one. An open end has only one side.
  const bool isSeam = m_closed && (node.IsFirst() || node.IsLast());
  CZR_VyrnPathPoint& incoming = isSeam ? *m_points.back() : node;
  CZR_VyrnPathPoint& outgoing = isSeam ? *m_points.front() : node;
  const bool mayHaveShapedBox = MayShapeBox(*this, incoming, outgoing);
  CZR_VyrnPathPoint* in = incoming.m_previous;
  CZR_VyrnPathPoint* out = outgoing.m_next;
  switch (type) {
    case NodeType::Corner:
      if (in && in->IsControlPoint()) in->Place(incoming.position);
      if (out && out->IsControlPoint()) out->Place(outgoing.position);
      break;
    case NodeType::Cusp:
      if (in && in->IsAnchor()) BendLine(incoming, 0.25);
      if (out && out->IsAnchor()) BendLine(*out, 0.25);
      if (in && out && out->IsControlPoint()) out->Place(outgoing.position);
      break;
    case NodeType::Smooth:
    case NodeType::Symmetric:
      if (in && out) AlignHandles(incoming, outgoing, type == NodeType::Symmetric);
      break;
  }
  incoming.SetNodeType(type);
  outgoing.SetNodeType(type);
  if (mayHaveShapedBox || MayShapeBox(*this, incoming, outgoing)) RecomputeBounds();
  if (m_list) m_list->UpdateBoundsAndNotify();
  return true;
}

bool CZR_VyrnPath::ResetNodeType(CZR_VyrnPathPoint& node) {
  if (node.m_path != this || !node.IsAnchor() || m_points.size() < 3) return false;
  const bool isSeam = m_closed && (node.IsFirst() || node.IsLast());
  CZR_VyrnPathPoint& incoming = isSeam ? *m_points.back() : node;
  CZR_VyrnPathPoint& outgoing = isSeam ? *m_points.front() : node;
  incoming.SetNodeType(NodeType::Cusp);
  outgoing.SetNodeType(NodeType::Cusp);
  if (MayShapeBox(*this, incoming, outgoing)) RecomputeBounds();
  if (m_list) m_list->UpdateBoundsAndNotify();
  return true;
}
