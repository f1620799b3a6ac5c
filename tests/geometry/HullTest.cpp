#include "geometry/Hull.h"

#include <gtest/gtest.h>

#include "geometry/Lines.h"
#include "geometry/Polyline.h"
#include "geometry/VyrnPath.h"

namespace {

using Points = std::vector<Point>;

TEST(Hull, Convex) {
  const struct {
    Points points, hull;
  } cases[] = {
      {{}, {}},
      {{{1, 1}, {1, 1}}, {{1, 1}}},
      {{{2, 2}, {0, 0}, {1, 1}, {NAN, 0}}, {{0, 0}, {2, 2}, {0, 0}}},
      {{{0, 0}, {1e6, 1e6}, {5, 5}, {0, 1e6}, {9, 0}, {1e6, 0}}, {{0, 0}, {1e6, 0}, {1e6, 1e6}, {0, 1e6}, {0, 0}}}};
  for (const auto& [points, hull] : cases) {
    EXPECT_EQ(ZR_ConvexHull(points), hull);
    EXPECT_EQ(ZR_ConcaveHull(points, 1e7), hull);
  }
}

TEST(Hull, AConcaveOneFollowsTheNotchAndHoldsAllPoints) {
  for (const double step : {0.1, 1., 5.}) {  // from a hundred points a square unit down
    const CZR_Matrix turn = CZR_Matrix::Rotation(step == 5 ? 17 : 0);
    Points points;
    for (int x = 0; x <= 40; ++x) {
      for (int y = 0; y <= 40; ++y) {
        if (y >= 15 - std::abs(x - 20)) points.push_back(turn.TransformPoint(Point{double(x), double(y)} * step));
      }
    }
    const Points ring = ZR_ConcaveHull(points, 4 * step);
    double area = 0;
    for (std::size_t i = 1; i < ring.size(); ++i) area += ZR_Cross(ring[i - 1], ring[i]) / 2 / step / step;
    EXPECT_NEAR(area, 1600 - 15 * 15, 5) << step;
    for (const Point at : points) {
      bool isHeld = ZR_PolygonContains(ring, at);
      for (std::size_t i = 1; !isHeld && i < ring.size(); ++i)
        isHeld = ZR_DistanceToSegment(at, ring[i - 1], ring[i]) < 1e-6;
      ASSERT_TRUE(isHeld) << step;
    }
  }
}

TEST(Polyline, Reduction) {
  const struct {
    Points points, kept;
  } cases[] = {{{{0, 0}, {5, 1}, {10, 0}}, {{0, 0}, {10, 0}}},
               {{{0, 0}, {4, 3}, {6, 3}, {20, 0}}, {{0, 0}, {4, 3}, {20, 0}}},
               {{{0, 0}, {0.5, 20}, {0, 40}, {0, 0}}, {{0, 0}, {0, 40}, {0, 0}}}};
  for (const auto& [points, kept] : cases) EXPECT_EQ(ZR_ReducePolyline(points, 1), kept);
}

TEST(Polyline, Convexity) {
  using enum CZR_PolygonClass;
  const struct {
    Points corners;
    CZR_PolygonClass expected;
  } cases[] = {{{}, Empty},
               {{{0, 0}, {1, 0}, {1, 0}, {1, 1}, {0, 1}}, ConvexPositive},
               {{{0, 1}, {1, 1}, {1, 0}, {0, 0}}, ConvexNegative},
               {{{0, 0}, {1, 1}, {1, 0}, {0, 1}}, NotConvex},
               {{{0, 0}, {2, 0}, {1, 0.5}, {1, 2}}, NotConvex},
               {{{0, 10}, {6, -8}, {-10, 3}, {10, 3}, {-6, -8}}, NotConvex},  // a star turns one way, but twice
               {{{0, 0}, {1, 0}, {2, 0}, {3, 0}}, Flat},
               {{{0, 0}, {2, 0}, {1, 0}, {3, 0}}, FoldedLine},
               {{{1, 1}, {1, 1}, {1, 1}}, Flat}};
  for (const auto& [corners, expected] : cases) EXPECT_EQ(ClassifyPolygonConvexity(corners), expected);
}

}  // namespace
