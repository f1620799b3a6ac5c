// Turning a node into a cusp, a corner, or a smooth or symmetric one: its handles follow.
#include "geometry/Lines.h"
#include "geometry/NodeTypes.h"

static bool CanBeConverted(const CZR_VyrnPath& path, const CZR_VyrnPathPoint& node) {
  return node.GetPath() == &path && node.IsAnchor() && path.GetPointCount() >= 3;
}

// Whether a node lies where a closed path starts and ends: there are two nodes at this place.
static bool IsSeam(const CZR_VyrnPath& path, const CZR_VyrnPathPoint& node) {
  return path.IsClosed() && (node.IsFirst() || node.IsLast());
}

static void LayHandleOn(const CZR_VyrnPathPoint& node, CZR_VyrnPathPoint* handle) {
  if (handle && handle->IsControlPoint()) handle->Place(node.position);
}

// Makes a curve of the line that ends in a node. The handles lie `part` of the way from their nodes. They are only
// linked yet: very many nodes may be converted, and each time the whole list would move.
void CZR_VyrnPath::BendLine(CZR_VyrnPathPoint& end, double part) {
  CZR_VyrnPathPoint& start = *end.m_previous;
  const Point from = start.position, to = end.position;
  auto* const first = new CZR_VyrnPathPoint(this, PointKind::Control, NodeType::Cusp, ZR_Lerp(from, to, part));
  auto* const second = new CZR_VyrnPathPoint(this, PointKind::Control, NodeType::Cusp, ZR_Lerp(to, from, part));
  CZR_VyrnPathPoint* const chain[] = {&start, first, second, &end};
  for (std::size_t i = 0; i < 3; ++i) {
    chain[i]->m_next = chain[i + 1];
    chain[i + 1]->m_previous = chain[i];
  }
}

void CZR_VyrnPath::ListLinkedPoints(CZR_VyrnPathPoint* first) {
  m_points.clear();
  for (CZR_VyrnPathPoint* node = first; node; node = node->m_next) m_points.push_back(node);
}

// Lays both handles on one line. The outgoing one follows the incoming one; if a line comes in, that gets a handle,
// which follows the outgoing one. Where the leading handle lies on its node, both lie along the chord between the
// neighbours.
void CZR_VyrnPath::AlignHandles(CZR_VyrnPathPoint& incoming, CZR_VyrnPathPoint& outgoing, bool symmetric) {
  const CZR_VyrnPathPoint *anchorBefore = incoming.GetPreviousAnchor(), *anchorAfter = outgoing.GetNextAnchor();
  if (!anchorBefore || !anchorAfter) return;
  const Point node = incoming.position, before = anchorBefore->position, after = anchorAfter->position;
  const bool wasLineBefore = incoming.m_previous->IsAnchor(), wasLineAfter = outgoing.m_next->IsAnchor();
  if (wasLineBefore) BendLine(incoming, 0);  // the new handles lie on their nodes
  if (wasLineAfter) BendLine(*outgoing.m_next, 0);
  CZR_VyrnPathPoint &in = *incoming.m_previous, &out = *outgoing.m_next;
  if (!wasLineBefore && in.position != node) {
    const bool keepsLength = !symmetric && !wasLineAfter;  // of the outgoing handle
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

// Converts a node. New handles are only linked, and the boxes stay as they were: callers see to both at the end.
bool CZR_VyrnPath::Convert(CZR_VyrnPathPoint& node, NodeType type) {
  if (!CanBeConverted(*this, node)) return false;
  const bool isSeam = IsSeam(*this, node);
  CZR_VyrnPathPoint& incoming = isSeam ? *m_points.back() : node;
  CZR_VyrnPathPoint& outgoing = isSeam ? *m_points.front() : node;
  CZR_VyrnPathPoint* in = incoming.m_previous;  // null at an open end
  CZR_VyrnPathPoint* out = outgoing.m_next;
  switch (type) {
    case NodeType::Corner:
      LayHandleOn(incoming, in);
      LayHandleOn(outgoing, out);
      break;
    case NodeType::Cusp:
      if (in && in->IsAnchor()) BendLine(incoming, 0.25);
      if (out && out->IsAnchor()) BendLine(*out, 0.25);
      // One handle goes, so that the user sees the cusp at a node that was smooth. An open start has only one.
      if (in && node.GetNodeType() != NodeType::Cusp) LayHandleOn(outgoing, out);
      break;
    case NodeType::Smooth:
    case NodeType::Symmetric:
      if (in && out) AlignHandles(incoming, outgoing, type == NodeType::Symmetric);
      break;
  }
  incoming.SetNodeType(type);
  outgoing.SetNodeType(type);
  return true;
}

bool CZR_VyrnPath::ConvertNode(CZR_VyrnPathPoint& node, NodeType type) {
  if (!Convert(node, type)) return false;
  ListLinkedPoints(m_points.front());
  UpdateBoundsAndNotify();
  return true;
}

// Whether a node lacks handles that its type has: the corners of drawn shapes do, and converting one gives it them.
// Once their neighbours have handles, theirs lie on them.
static bool LacksHandles(const CZR_VyrnPath& path, const CZR_VyrnPathPoint& node) {
  const bool isSeam = IsSeam(path, node);
  const CZR_VyrnPathPoint* const before = (isSeam ? *path.GetLastPoint() : node).GetPrevious();
  const CZR_VyrnPathPoint* const after = (isSeam ? *path.GetFirstPoint() : node).GetNext();
  if (node.GetNodeType() == NodeType::Corner || !before || !after) return false;
  const bool areOnNode = before->position == node.position && after->position == node.position;
  return before->IsAnchor() || after->IsAnchor() || (areOnNode && node.GetNodeType() != NodeType::Cusp);
}

bool ZR_IsToConvert(const CZR_VyrnPath& path, const CZR_VyrnPathPoint& node, NodeType type) {
  return CanBeConverted(path, node) && (node.GetNodeType() != type || LacksHandles(path, node));
}

std::size_t CZR_VyrnPath::ConvertNodes(Nodes nodes, NodeType type) {
  std::size_t count = 0;
  for (CZR_VyrnPathPoint* const node : nodes) count += ZR_IsToConvert(*this, *node, type) && Convert(*node, type);
  if (count == 0) return 0;
  ListLinkedPoints(m_points.front());
  RecomputeBounds();
  return count;
}

std::size_t CZR_VyrnPath::ResetNodeTypes(Nodes nodes) {
  std::size_t count = 0;
  for (CZR_VyrnPathPoint* const node : nodes) {
    if (!CanBeConverted(*this, *node) || node->GetNodeType() == NodeType::Cusp) continue;
    node->SetNodeType(NodeType::Cusp);
    if (IsSeam(*this, *node)) {
      m_points.front()->SetNodeType(NodeType::Cusp);
      m_points.back()->SetNodeType(NodeType::Cusp);
    }
    ++count;
  }
  return count;
}
