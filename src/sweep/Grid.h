// The sweep's points and lines, in whole steps: all that it decides about them is exact.
#pragma once

#include <compare>
#include <cstdint>

namespace Sweep {

inline constexpr std::int32_t kMostSteps = 1 << 28;  // from the origin; products of twice these fit 64 bits

struct GridPoint {    // millions of them are normal
  std::int32_t y, x;  // they are ordered from the top, then from the left

  friend constexpr GridPoint operator-(GridPoint a, GridPoint b) { return {a.y - b.y, a.x - b.x}; }
  friend constexpr auto operator<=>(const GridPoint&, const GridPoint&) = default;
};

struct GridLine {
  GridPoint from, to;

  constexpr std::int32_t GetTop() const { return from.y < to.y ? from.y : to.y; }
  // Above 0: the point lies left of a line that runs downwards.
  constexpr std::int64_t SideOf(GridPoint at) const {
    const GridPoint way = to - from, away = at - from;
    return std::int64_t(way.x) * away.y - std::int64_t(way.y) * away.x;
  }

  friend constexpr auto operator<=>(const GridLine&, const GridLine&) = default;
};

}  // namespace Sweep
