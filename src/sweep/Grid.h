// Points and lines of the sweep. Their coordinates are whole steps, so that all its decisions are exact.
#pragma once

#include <compare>
#include <cstdint>

namespace Sweep {

inline constexpr std::int32_t kMostSteps = 1 << 28;  // from the origin; products of twice as much fit into 64 bits

struct GridPoint {    // kept small, since there may be millions
  std::int32_t y, x;  // in this order: points are sorted from the top, and then from the left

  friend constexpr GridPoint operator-(GridPoint a, GridPoint b) { return {a.y - b.y, a.x - b.x}; }
  friend constexpr auto operator<=>(const GridPoint&, const GridPoint&) = default;
};

struct GridLine {
  GridPoint from, to;

  constexpr std::int32_t GetTop() const { return from.y < to.y ? from.y : to.y; }
  // Above 0: the point lies to the left of a line that runs downwards.
  constexpr std::int64_t SideOf(GridPoint at) const {
    const GridPoint way = to - from, away = at - from;
    return std::int64_t(way.x) * away.y - std::int64_t(way.y) * away.x;
  }

  friend constexpr auto operator<=>(const GridLine&, const GridLine&) = default;
};

}  // namespace Sweep
