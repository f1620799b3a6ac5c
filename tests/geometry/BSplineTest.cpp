#include "geometry/BSpline.h"

#include <gtest/gtest.h>

#include "geometry/bezier/CubicBezier.h"

static const std::vector<Point> kFive{{0, 0}, {1, 3}, {4, 3}, {5, -1}, {8, 2}};

TEST(BSpline, WeightsMakeACircle) {
  const auto samples = ZR_SampleSpline({2, {{1, 0}, {1, 1}, {0, 1}}, {0, 0, 0, 1, 1, 1}, {0, std::sqrt(0.5)}}, 30);
  ASSERT_EQ(samples.size(), 31u);
  for (const Point point : samples) EXPECT_NEAR(ZR_Length(point), 1, 1e-12);
  EXPECT_EQ(samples.back(), (Point{0, 1}));
}

TEST(BSpline, CubicsRunThroughItsSamples) {
  const std::vector<double> knots[] = {{0, 0, 0, 0, 0.3, 1, 1, 1, 1}, {0, 1, 2, 3, 4, 5, 6, 7, 8}};
  for (const std::vector<double>& each : knots) {
    const std::vector<Point> nodes = ZR_SplineToCubics({3, kFive, each}),
                             samples = ZR_SampleSpline({3, kFive, each}, 4);
    ASSERT_EQ(nodes.size(), 7u);
    for (int i = 0; i < 8; ++i) {
      const Point* const from = &nodes[i / 4 * 3];
      const CZR_CubicBezier curve{from[0], from[1], from[2], from[3]};
      EXPECT_LT(ZR_Distance(curve.PointAt(i % 4 / 4.0), samples[i]), 1e-12);
    }
  }
}

TEST(BSpline, WhatDoesNotFitGivesNothing) {
  const BSpline cases[] = {{3, kFive, {0, 0, 0, 0, 1, 1, 1, 1}},
                           {3, kFive, {0, 0, 0, 0, 2, 1, 1, 1, 1}},
                           {3, kFive, {0, 0, 0, 0, NAN, 1, 1, 1, 1}},
                           {3, kFive, std::vector(9, 1.0)},
                           {0, kFive, {0, 1, 2, 3, 4, 5}},
                           {3, {{0, 0}}, {0, 1, 2, 3, 4}}};
  for (const BSpline& spline : cases)
    EXPECT_TRUE(ZR_SampleSpline(spline, 30).empty() && ZR_SplineToCubics(spline).empty());
}
