// The sweep's points and lines, in whole steps: all that it decides about them is exact.
#pragma once

#include <compare>
#include <cstdint>

namespace Sweep {

inline constexpr std::int64_t kMostSteps = 1 << 28;  // from the origin; products of twice these fit 64 bits

struct GridPoint {
  std::int64_t y, x;  // they are ordered from the top, then from the left

  friend constexpr GridPoint operator-(GridPoint a, GridPoint b) { return {a.y - b.y, a.x - b.x}; }
  friend constexpr auto operator<=>(const GridPoint&, const GridPoint&) = default;
};

struct GridLine {
  GridPoint from, to;

  // Above 0: the point lies left of a line that runs downwards.
  constexpr std::int64_t SideOf(GridPoint at) const {
    return (to.x - from.x) * (at.y - from.y) - (to.y - from.y) * (at.x - from.x);
  }
};

}  // namespace Sweep
