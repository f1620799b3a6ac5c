// Editing of sub-paths: ends, order, single nodes. The boxes wait for the caller.
#include <algorithm>
#include <cmath>

#include "geometry/VyrnPath.h"

namespace {

bool IsNear(Point a, Point b, double distance) {
  return std::abs(a.x - b.x) < distance && std::abs(a.y - b.y) < distance;
}

}  // namespace

bool CZR_VyrnPath::CloseIfEndsMeet() {
  closed_ = !points_.empty() && IsNear(points_.front()->original, points_.back()->original, 0.5);
  if (!closed_) return false;
  const Point end = points_.back()->original;
  const auto isDoubled = [&](std::size_t fromEnd) {
    return fromEnd <= points_.size() && IsNear(points_[points_.size() - fromEnd]->original, end, 0.1);
  };
  while (isDoubled(2) && points_[points_.size() - 2]->IsAnchor()) DropPoints(points_.size() - 1, 1);
  // A last curve that never leaves its end.
  if (isDoubled(2) && isDoubled(3) && isDoubled(4) && points_[points_.size() - 3]->IsControlPoint()) {
    DropPoints(points_.size() - 3, 3);
  }
  return true;
}

void CZR_VyrnPath::DropPoints(std::size_t first, std::size_t count) {
  const auto begin = points_.begin() + first;
  CZR_VyrnPathPoint* before = first > 0 ? points_[first - 1] : nullptr;
  CZR_VyrnPathPoint* after = first + count < points_.size() ? points_[first + count] : nullptr;
  if (before) before->next_ = after;
  if (after) after->previous_ = before;
  std::for_each(begin, begin + count, [](CZR_VyrnPathPoint* node) { delete node; });
  points_.erase(begin, begin + count);
}
