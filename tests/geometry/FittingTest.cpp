#include <gtest/gtest.h>

#include <numbers>
#include <random>

#include "geometry/bezier/CubicBezier.h"
#include "geometry/fitting/BezierChain.h"
#include "geometry/fitting/GreedyBezierFitter.h"
#include "geometry/fitting/LineFit.h"

namespace {

std::vector<Point> Positions(const CZR_VyrnPath& path) {
  std::vector<Point> positions;
  for (const auto* node : path.GetPoints()) positions.push_back(node->position);
  return positions;
}

double DistanceTo(const CZR_VyrnPath& path, Point point) {
  double distance = 1e9;
  for (const PathSegment& segment : path.GetSegments()) {
    const Point nearest = segment.IsCurve()
                              ? segment.GetCurve().NearestPoint(point).point
                              : ZR_ClosestPointOnSegment(point, segment.start->position, segment.end->position);
    distance = std::min(distance, ZR_Distance(nearest, point));
  }
  return distance;
}

void ExpectNear(Point a, Point b) { EXPECT_LT(ZR_Distance(a, b), 1e-9) << a.x << " " << a.y; }

}  // namespace

TEST(FitBezierChain, FewPositions) {
  EXPECT_EQ(ZR_FitBezierChain({}, 20), nullptr);
  EXPECT_EQ(Positions(*ZR_FitBezierChain(std::vector<Point>(100'000, {3, 3}), 0)), (std::vector<Point>{{3, 3}}));
  const auto line = ZR_FitBezierChain(std::vector<Point>{{0, 0}, {30, 0}}, 20);
  ASSERT_EQ(line->GetPointCount(), 4u);
  ExpectNear(line->GetPoints()[1]->position, {10, 0});
}

TEST(FitBezierChain, AnUnsteadyCornerStaysOneAndNoCurveLeavesTheStroke) {
  for (int start = 0; start < 20; ++start) {
    std::vector<Point> stroke;
    CZR_VyrnPath drawn;
    for (int way = 0; way <= 600; way += 6) {
      const double off = 2 * std::sin(way * 0.05 + start);
      stroke.push_back(way < 300 ? Point{std::round(off), double(way)} : Point{way - 300., std::round(300 + off)});
      drawn.LineTo(stroke.back().x, stroke.back().y);
    }
    const auto path = ZR_FitBezierChain(stroke, 20);
    EXPECT_EQ(std::ranges::count(Positions(*path), stroke[50]), 1) << start;
    EXPECT_LE(path->GetNodeCount(), 5u) << start;
    for (const Point at : path->Flatten({.step = 5, .apart = 0})) EXPECT_LE(DistanceTo(drawn, at), std::sqrt(20));
    for (const Point at : stroke) EXPECT_LE(DistanceTo(*path, at), std::sqrt(20));
  }
}

TEST(FitBezierChain, StaysNearEveryPositionOfAnyStroke) {
  std::mt19937 random(1);
  std::normal_distribution<double> step(0, 4);
  std::vector<Point> stroke{{0, 0}};
  for (int i = 0; i < 3000; ++i) {
    const bool isStill = i % 50 < 3;  // a pen that rests gives the same position again
    stroke.push_back(stroke.back() + (isStill ? Point{} : Point{step(random), step(random)}));
  }
  for (const double tolerance : {0.5, 20.}) {
    const auto path = ZR_FitBezierChain(stroke, tolerance);
    EXPECT_EQ(path->GetLastPoint()->position, stroke.back());
    for (std::size_t i = 0; i < stroke.size(); i += 20) {
      EXPECT_LE(DistanceTo(*path, stroke[i]), std::sqrt(tolerance) + 1e-9);
    }
  }
}

TEST(GreedyBezierFitter, FewOrStraightPoints) {
  const std::vector<Point> arch{{0, 0}, {3, 3}, {6, 0}};
  EXPECT_EQ(ZR_FitGreedily(std::span(arch).first(1), 0.2), nullptr);
  EXPECT_EQ(Positions(*ZR_FitGreedily(std::span(arch).first(2), 0.2)), (std::vector<Point>{{0, 0}, {3, 3}}));
  const auto curve = ZR_FitGreedily(arch, 0.2);
  ASSERT_EQ(curve->GetPointCount(), 4u);
  ExpectNear(curve->GetPoints()[1]->position, {1, 1});
  ExpectNear(curve->GetPoints()[2]->position, {5, 1});

  std::vector<Point> line;
  for (int i = 0; i < 200'000; ++i) line.push_back({i * 0.03, i * 0.01});
  EXPECT_EQ(Positions(*ZR_FitGreedily(line, 0.2)), (std::vector<Point>{line.front(), line.back()}));
  const auto still = ZR_FitGreedily(std::vector<Point>(30, Point{1, 1}), 0.2);
  EXPECT_EQ(still->GetPointCount(), 2u);
}

TEST(GreedyBezierFitter, FollowsAnOutlineWithFewCurves) {
  std::vector<Point> outline;
  for (double angle = 0; angle < 2 * std::numbers::pi; angle += 0.001) {
    outline.push_back(Point{std::cos(angle), std::sin(angle)} * 50);
  }
  for (double x = 50; x > -50; x -= 0.05) outline.push_back({x, 0});
  const auto path = ZR_FitGreedily(outline, 0.2);
  EXPECT_LT(path->GetPointCount(), 60u);
  EXPECT_EQ(path->GetLastPoint()->position, outline.back());
  for (std::size_t i = 0; i < outline.size(); i += 7) EXPECT_LT(DistanceTo(*path, outline[i]), 0.2);
}

TEST(LineFit, EvensOutMeasurementsUnlessTheyStandOnOneSpot) {
  EXPECT_EQ(ZR_FitLine(std::vector<Point>{{0, 1}, {1, 4.5}, {2, 5}}), (std::vector{1.5, 3.5, 5.5}));
  EXPECT_EQ(ZR_FitLine(std::vector<Point>{{2, 1}, {2, 4}}), (std::vector{1., 4.}));
}
