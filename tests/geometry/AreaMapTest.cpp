#include "geometry/AreaMap.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

#include "geometry/Lines.h"

// Random polygons and a rectangle, on a grid: many places lie on a level with nodes, and on edges' lines.
TEST(AreaMap, KnowsWhatIsInsideAndWhereEdgesAre) {
  std::mt19937 random(5);
  const auto pick = [&random](int most) { return double(random() % unsigned(most + 1)); };
  for (const auto& [count, width, height] :
       {std::tuple{0, 9., 9.}, {3, 9, 9}, {40, 9, 9}, {60, 1000, 2}, {400, 3, 900}}) {
    std::vector<Point> nodes;
    if (count == 0) nodes = {{0, 0}, {width, 0}, {width, height}, {0, height}};
    for (int i = 0; i < count; ++i) nodes.push_back({pick(width), pick(height)});
    std::vector<AreaMap::Edge> edges;
    for (std::size_t i = 0; i < nodes.size(); ++i) edges.emplace_back(nodes[i], nodes[(i + 1) % nodes.size()]);
    const AreaMap map(edges);
    for (int i = 0; i < 2000; ++i) {
      const Point at{pick(4 * width + 8) / 4 - 1, pick(4 * height + 8) / 4 - 1};
      const auto distance = [at](const auto& edge) { return ZR_DistanceToSegment(at, edge.first, edge.second); };
      const double nearest = distance(*std::ranges::min_element(edges, {}, distance));
      EXPECT_TRUE(map.HasEdgeAt(at, nearest + 1e-9));
      EXPECT_FALSE(map.HasEdgeAt(at, nearest - 1e-9));
      if (nearest < 1e-9) continue;
      const auto crossed = std::ranges::count_if(edges, [at](const auto& edge) {
        const auto& [from, to] = edge;
        return (from.y > at.y) != (to.y > at.y) && from.x + (at.y - from.y) / (to.y - from.y) * (to.x - from.x) > at.x;
      });
      EXPECT_EQ(map.Contains(at), crossed % 2 == 1) << at.x << ", " << at.y << " of " << count;
    }
  }
}

// The places lie in line with where its edges cross the middle of cells.
TEST(AreaMap, KnowsWhatIsInsideADiamond) {
  const std::vector<Point> nodes{{192, 0}, {384, 192}, {192, 384}, {0, 192}};
  std::vector<AreaMap::Edge> edges;
  for (std::size_t i = 0; i < nodes.size(); ++i) edges.emplace_back(nodes[i], nodes[(i + 1) % nodes.size()]);
  const AreaMap map(edges);
  for (double x = 0; x < 384; x += 12) {
    for (double y = 6; y < 384; y += 12)
      EXPECT_EQ(map.Contains({x, y}), std::abs(x - 192) + std::abs(y - 192) < 192) << x << ", " << y;
  }
}
