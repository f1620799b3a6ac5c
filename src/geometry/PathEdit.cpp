// Editing of sub-paths: ends, order, single nodes. The boxes wait for the caller.
#include <algorithm>
#include <utility>

#include "geometry/Lines.h"
#include "geometry/VyrnPath.h"
#include "geometry/fitting/GreedyBezierFitter.h"

void CZR_VyrnPath::Close() {
  if (closed_) return;
  const CZR_VyrnPathPoint* first = GetAnchor(0);
  CZR_VyrnPathPoint* last = GetAnchorFromEnd(0);
  if (first == last) return;
  if (ZR_Distance(first->position, last->position) > 0.01) last = &AddPoint(first->position);
  last->PlaceOn(*first);
  closed_ = true;
}

bool CZR_VyrnPath::CloseIfEndsMeet() {
  closed_ = !points_.empty() && ZR_IsNear(points_.front()->original, points_.back()->original, 0.5);
  if (!closed_) return false;
  const Point end = points_.back()->original;
  const auto isDoubled = [&](std::size_t fromEnd) {
    return fromEnd <= points_.size() && ZR_IsNear(points_[points_.size() - fromEnd]->original, end, 0.1);
  };
  while (isDoubled(2) && points_[points_.size() - 2]->IsAnchor()) DropPoints(points_.size() - 1, 1);
  // A last curve that never leaves its end.
  if (isDoubled(2) && isDoubled(3) && isDoubled(4) && points_[points_.size() - 3]->IsControlPoint()) {
    DropPoints(points_.size() - 3, 3);
  }
  return true;
}

void CZR_VyrnPath::Reverse() {
  std::ranges::reverse(points_);
  Relink();
}

void CZR_VyrnPath::SetStartPoint(CZR_VyrnPathPoint& node) {
  if (!closed_) {
    if (node.IsLast()) Reverse();
    return;
  }
  if (node.IsFirst() || node.IsLast()) return;
  // The old end takes the place of the old start, which becomes the new end.
  CZR_VyrnPathPoint* closing = points_.front();
  points_.erase(points_.begin());
  std::ranges::rotate(points_, points_.begin() + IndexOf(node));
  points_.push_back(closing);
  closing->PlaceOn(node);
  closing->type_ = node.type_;
  Relink();
}

CZR_VyrnPathPoint& CZR_VyrnPath::InsertPoint(std::size_t before, Point at, PointKind pointKind, NodeType type) {
  if (before >= points_.size()) return AddPoint(at, pointKind, type);
  auto* node = new CZR_VyrnPathPoint(this, pointKind, type, at);
  node->next_ = points_[before];
  node->previous_ = std::exchange(node->next_->previous_, node);
  if (node->previous_) node->previous_->next_ = node;
  points_.insert(points_.begin() + before, node);
  nodeBounds_.Include(at);
  return *node;
}

bool CZR_VyrnPath::RemoveLastSegment() {
  if (points_.size() < 2) return false;
  if (points_[points_.size() - 2]->IsAnchor()) {
    DropPoints(points_.size() - 1, 1);
    return true;
  }
  if (points_.size() < 4 || points_[points_.size() - 3]->IsAnchor()) return false;
  DropPoints(points_.size() - 3, 3);
  return true;
}

bool CZR_VyrnPath::DeletePoint(CZR_VyrnPathPoint& node) {
  if (node.path_ != this || !node.IsAnchor() || points_.size() < 2) return false;
  const bool wasFirst = node.IsFirst(), wasLast = node.IsLast();
  const std::size_t index = IndexOf(node);
  const bool afterCurve = index > 2 && node.previous_->IsControlPoint();
  const bool beforeCurve = node.next_ && node.next_->IsControlPoint();
  // Two curves become one with the outer handles; a curve beside a line or an end goes with its node.
  const std::size_t first = !afterCurve ? index : beforeCurve ? index - 1 : index - 2;
  const std::size_t count = afterCurve || beforeCurve ? 3 : 1;
  DropPoints(first, std::min(count, points_.size() - first));
  if (!closed_ || points_.empty()) return true;
  if (wasFirst) points_.back()->PlaceOn(*points_.front());
  if (wasLast) points_.front()->PlaceOn(*points_.back());
  return true;
}

bool CZR_VyrnPath::Smooth() {
  const std::vector<Point> outline = Flatten({.step = 0.03, .apart = 0.1, .splitLines = true, .originals = true});
  const std::unique_ptr<CZR_VyrnPath> fitted = CZR_GreedyBezierFitter().FitPoints(outline, 0.2);
  if (!fitted) return false;
  fitted->MovePointsTo(*this);
  return true;
}

std::size_t CZR_VyrnPath::IndexOf(const CZR_VyrnPathPoint& node) const {
  return std::ranges::find(points_, &node) - points_.begin();
}

void CZR_VyrnPath::DropPoints(std::size_t first, std::size_t count) {
  const auto begin = points_.begin() + first;
  CZR_VyrnPathPoint* before = first > 0 ? points_[first - 1] : nullptr;
  CZR_VyrnPathPoint* after = first + count < points_.size() ? points_[first + count] : nullptr;
  if (before) before->next_ = after;
  if (after) after->previous_ = before;
  std::for_each(begin, begin + count, [this](CZR_VyrnPathPoint* node) { Destroy(node); });
  points_.erase(begin, begin + count);
}

void CZR_VyrnPath::Destroy(CZR_VyrnPathPoint* node) {
  if (penNode_ == node) penNode_ = nullptr;
  if (previousPenNode_ == node) previousPenNode_ = nullptr;
  delete node;
}
