// Editing of sub-paths: ends, order, single nodes. The boxes wait for the caller.
#include <algorithm>
#include <utility>

#include "geometry/Lines.h"
#include "geometry/VyrnPath.h"
#include "geometry/fitting/GreedyBezierFitter.h"

void CZR_VyrnPath::Close() {
  if (m_closed) return;
  const CZR_VyrnPathPoint* first = GetAnchor(0);
  CZR_VyrnPathPoint* last = GetAnchorFromEnd(0);
  if (first == last) return;
  if (ZR_Distance(first->position, last->position) > 0.01) last = &AddPoint(first->position);
  last->PlaceOn(*first);
  m_closed = true;
}

bool CZR_VyrnPath::CloseIfEndsMeet() {
  m_closed = !m_points.empty() && ZR_IsNear(m_points.front()->original, m_points.back()->original, 0.5);
  if (!m_closed) return false;
  const Point end = m_points.back()->original;
  const auto isDoubled = [&](std::size_t fromEnd) {
    return fromEnd <= m_points.size() && ZR_IsNear(m_points[m_points.size() - fromEnd]->original, end, 0.1);
  };
  while (isDoubled(2) && m_points[m_points.size() - 2]->IsAnchor()) DropPoints(m_points.size() - 1, 1);
  // A last curve that never leaves its end.
  if (isDoubled(2) && isDoubled(3) && isDoubled(4) && m_points[m_points.size() - 3]->IsControlPoint()) {
    DropPoints(m_points.size() - 3, 3);
  }
  return true;
}

void CZR_VyrnPath::Reverse() {
  std::ranges::reverse(m_points);
  Relink();
}

void CZR_VyrnPath::SetStartPoint(CZR_VyrnPathPoint& node) {
  if (!m_closed) {
    if (node.IsLast()) Reverse();
    return;
  }
  if (node.IsFirst() || node.IsLast()) return;
  // The old end takes the place of the old start, which becomes the new end.
  CZR_VyrnPathPoint* closing = m_points.front();
  m_points.erase(m_points.begin());
  std::ranges::rotate(m_points, m_points.begin() + IndexOf(node));
  m_points.push_back(closing);
  closing->PlaceOn(node);
  closing->m_type = node.m_type;
  Relink();
}

CZR_VyrnPathPoint& CZR_VyrnPath::InsertPoint(std::size_t before, Point at, PointKind pointKind, NodeType type) {
  if (before >= m_points.size()) return AddPoint(at, pointKind, type);
  auto* node = new CZR_VyrnPathPoint(this, pointKind, type, at);
  node->m_next = m_points[before];
  node->m_previous = std::exchange(node->m_next->m_previous, node);
  if (node->m_previous) node->m_previous->m_next = node;
  m_points.insert(m_points.begin() + before, node);
  m_nodeBounds.Include(at);
  return *node;
}

bool CZR_VyrnPath::RemoveLastSegment() {
  if (m_points.size() < 2) return false;
  if (m_points[m_points.size() - 2]->IsAnchor()) {
    DropPoints(m_points.size() - 1, 1);
    return true;
  }
  if (m_points.size() < 4 || m_points[m_points.size() - 3]->IsAnchor()) return false;
  DropPoints(m_points.size() - 3, 3);
  return true;
}

bool CZR_VyrnPath::DeletePoint(CZR_VyrnPathPoint& node) {
  CZR_VyrnPathPoint* const one = &node;
  return DeleteNodes({&one, 1}) == 1;
}

namespace {

struct Leaving {
  CZR_VyrnPathPoint* first;
  int count;
};

// The points that go with a node. Between two curves it takes its own two handles along, and the outer ones make one
// curve; a curve beside a line or an end goes with its node.
Leaving FindLeaving(CZR_VyrnPathPoint& node) {
  CZR_VyrnPathPoint* const before = node.GetPrevious();
  const CZR_VyrnPathPoint* const after = node.GetNext();
  const bool isAfterCurve =
      before && before->IsControlPoint() && before->GetPrevious() && before->GetPrevious()->GetPrevious();
  const bool isBeforeCurve = after && after->IsControlPoint();
  if (!isAfterCurve) return {&node, isBeforeCurve ? 3 : 1};
  return {isBeforeCurve ? before : before->GetPrevious(), 3};
}

}  // namespace

// Deletes nodes from the chain of links, and lists those that are left at the end: very many nodes may go, and each
// time the whole list would move.
std::size_t CZR_VyrnPath::DeleteNodes(Nodes nodes) {
  if (m_points.empty()) return 0;
  CZR_VyrnPathPoint *first = m_points.front(), *last = m_points.back();
  std::size_t left = m_points.size(), deleted = 0;
  for (CZR_VyrnPathPoint* const node : nodes) {
    if (left < 2 || node->m_path != this || !node->IsAnchor()) continue;  // the last point stays
    const bool wasFirst = node == first, wasLast = node == last;
    auto [leaving, count] = FindLeaving(*node);
    CZR_VyrnPathPoint* const previous = leaving->m_previous;
    for (; leaving && count > 0; --count, --left) {
      CZR_VyrnPathPoint* const next = leaving->m_next;
      Destroy(leaving);
      leaving = next;
    }
    CZR_VyrnPathPoint* const next = leaving;  // the first one that stays
    if (previous) {
      previous->m_next = next;
    } else {
      first = next;
    }
    if (next) {
      next->m_previous = previous;
    } else {
      last = previous;
    }
    ++deleted;
    // Where a closed path starts and ends, it has two nodes at one place.
    if (!m_closed || !first) continue;  // null: a last segment went as a whole
    if (wasFirst) last->PlaceOn(*first);
    if (wasLast) first->PlaceOn(*last);
  }
  if (deleted > 0) ListLinkedPoints(first);
  return deleted;
}

bool CZR_VyrnPath::Smooth() {
  const std::vector<Point> outline = Flatten({.step = 0.03, .apart = 0.1, .splitLines = true, .originals = true});
  const std::unique_ptr<CZR_VyrnPath> fitted = ZR_FitGreedily(outline, 0.2);
  if (!fitted) return false;
  fitted->MovePointsTo(*this);
  return true;
}

std::size_t CZR_VyrnPath::IndexOf(const CZR_VyrnPathPoint& node) const {
  return std::ranges::find(m_points, &node) - m_points.begin();
}

void CZR_VyrnPath::DropPoints(std::size_t first, std::size_t count) {
  const auto begin = m_points.begin() + first;
  CZR_VyrnPathPoint* before = first > 0 ? m_points[first - 1] : nullptr;
  CZR_VyrnPathPoint* after = first + count < m_points.size() ? m_points[first + count] : nullptr;
  if (before) before->m_next = after;
  if (after) after->m_previous = before;
  std::for_each(begin, begin + count, [this](CZR_VyrnPathPoint* node) { Destroy(node); });
  m_points.erase(begin, begin + count);
}

void CZR_VyrnPath::Destroy(CZR_VyrnPathPoint* node) {
  if (m_penNode == node) m_penNode = nullptr;
  delete node;
}
