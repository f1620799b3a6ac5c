#include "geometry/Hull.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "geometry/Lines.h"

std::vector<Point> ZR_ConvexHull(std::vector<Point> points) {
  std::erase_if(points, [](Point at) { return !std::isfinite(at.x + at.y); });
  std::ranges::sort(points, {}, [](Point at) { return std::pair(at.x, at.y); });
  points.erase(std::unique(points.begin(), points.end()), points.end());
  if (points.size() < 2) return points;
  std::vector<Point> ring;
  // Adds one side of the hull. Where the next point shows that the line would bend inward, the last one is no corner.
  const auto addChain = [&ring](const auto& chain) {
    const std::size_t first = ring.size();
    for (const Point at : chain) {
      while (ring.size() >= first + 2 && ZR_Cross(ring.back() - ring.end()[-2], at - ring.end()[-2]) <= 0) {
        ring.pop_back();
      }
      ring.push_back(at);
    }
  };
  addChain(points);
  ring.pop_back();  // the other side begins with the same point
  addChain(points | std::views::reverse);
  return ring;
}
