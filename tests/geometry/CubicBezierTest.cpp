#include "geometry/bezier/CubicBezier.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "geometry/bezier/PolynomialRoots.h"

namespace {

void ExpectRoots(std::vector<double> coefficients, const std::vector<double>& expected) {
  const auto found = ZR_SolvePolynomial(coefficients);
  std::vector<double> roots(found.begin(), found.end());
  std::ranges::sort(roots);
  ASSERT_EQ(roots.size(), expected.size());
  for (std::size_t i = 0; i < roots.size(); ++i)
    EXPECT_NEAR(roots[i], expected[i], 1e-9 * std::abs(expected[i]) + 1e-10);
}

CZR_CubicBezier RandomCurve(std::mt19937& random) {
  std::uniform_real_distribution<double> place(0, 100);
  const auto point = [&] { return Point{place(random), place(random)}; };
  return {point(), point(), point(), point()};
}

const CZR_CubicBezier kArch{{0, 0}, {0, 10}, {10, 10}, {10, 0}};

}  // namespace

TEST(PolynomialRoots, AreFoundUpToTheThirdDegree) {
  ExpectRoots({2, -3, 1}, {1, 2});
  ExpectRoots({0, -1, 1}, {0, 1});
  ExpectRoots({6, -5, 1, 1e-9}, {2, 3});
  ExpectRoots({1, 0, 1}, {});
  ExpectRoots({5}, {});
  ExpectRoots({-6, 11, -6, 1}, {1, 2, 3});
  ExpectRoots({2, -3, 0, 1}, {-2, 1});
  ExpectRoots({0, 0, -5, 1}, {0, 5});
  ExpectRoots({2, 1, 2, 1}, {-2});
}

TEST(PolynomialRoots, StayApartInHardCases) {
  const auto expand = [](double scale, double a, double b, double c) {
    return std::vector{-scale * a * b * c, scale * (a * b + b * c + c * a), -scale * (a + b + c), scale};
  };
  ExpectRoots(expand(1, 0.5, 0.501, 0.9), {0.5, 0.501, 0.9});
  ExpectRoots(expand(1e-7, 0.25, 0.75, 1e9), {0.25, 0.75, 1e9});  // a curve that is almost a parabola
}

TEST(CubicBezier, MeasuresItsLengthFromTheStart) {
  const CZR_CubicBezier line{{0, 0}, {1, 0}, {2, 0}, {3, 0}};
  EXPECT_NEAR(line.GetLength(), 3, 1e-6);
  EXPECT_NEAR(*line.ParamAtLength(1.5), 0.5, 1e-6);
  EXPECT_FALSE(line.ParamAtLength(3.1));
  EXPECT_NEAR(*kArch.Reversed().ParamAtLength(2), 1 - *kArch.ParamAtLength(kArch.GetLength() - 2), 1e-6);
}

TEST(CubicBezier, BoxHoldsTheCurveAndNoMore) {
  EXPECT_EQ(kArch.GetBounds(), (CZR_DoubleRect{0, 0, 10, 7.5}));
  std::mt19937 random(1);
  for (int round = 0; round < 200; ++round) {
    const auto curve = RandomCurve(random);
    CZR_DoubleRect sampled{1e9, 1e9, -1e9, -1e9};
    for (int i = 0; i <= 2000; ++i) {
      const Point point = curve.PointAt(i / 2000.);
      sampled = {std::min(sampled.left, point.x), std::min(sampled.top, point.y), std::max(sampled.right, point.x),
                 std::max(sampled.bottom, point.y)};
    }
    const auto box = curve.GetBounds();
    EXPECT_NEAR(box.left, sampled.left, 1e-3);
    EXPECT_NEAR(box.top, sampled.top, 1e-3);
    EXPECT_NEAR(box.right, sampled.right, 1e-3);
    EXPECT_NEAR(box.bottom, sampled.bottom, 1e-3);
    EXPECT_TRUE(box.left <= sampled.left + 1e-12 && box.right >= sampled.right - 1e-12);
  }
}

TEST(CubicBezier, APieceRunsAlongTheCurve) {
  std::mt19937 random(2);
  const auto curve = RandomCurve(random), piece = curve.Piece(0.2, 0.7);
  for (const double t : {0., 0.3, 1.}) EXPECT_LT(ZR_Distance(piece.PointAt(t), curve.PointAt(0.2 + t * 0.5)), 1e-9);
  EXPECT_EQ(curve.Piece(0.5, 1).end, curve.end);
  EXPECT_EQ(curve.PointAt(1), curve.end);  // to the last bit: flattening ends there
}

TEST(CubicBezier, CrossesLinesOfAnyDirection) {
  const CZR_CubicBezier wave{{0, 0}, {0, 40}, {10, -40}, {10, 0}};
  EXPECT_EQ(wave.IntersectLine({-5, 0}, {15, 0}).size(), 3u);
  EXPECT_EQ(wave.IntersectLine({3, 0}, {15, 0}).size(), 2u);  // the first crossing lies before the line's start
  EXPECT_TRUE(wave.IntersectLine({5, 0}, {5, 0}).empty());
  // Almost level and almost upright: the box of the line's ends is thinner than rounding.
  std::mt19937 random(3);
  std::uniform_real_distribution<double> tiny(-1e-13, 1e-13);
  for (int round = 0; round < 200; ++round) {
    const double y = 3 + round / 100.;
    EXPECT_EQ(kArch.IntersectLine({-5, y}, {15, y + tiny(random)}).size(), 2u) << round;
    EXPECT_EQ(kArch.IntersectLine({y, -5}, {y + tiny(random), 15}).size(), 1u) << round;
  }
}

TEST(CubicBezier, FindsItsNearestPoint) {
  const CZR_CubicBezier line{{0, 0}, {1, 0}, {2, 0}, {3, 0}};
  EXPECT_EQ(line.NearestPoint({5, 1}).t, 1);
  EXPECT_EQ(line.NearestPoint({5, 1}).point, (Point{3, 0}));
  EXPECT_EQ(kArch.NearestPoint({5, -100}).t, 0);  // as near as the end
  EXPECT_EQ((CZR_CubicBezier{}.NearestPoint({1, 1}).point), (Point{}));
  std::mt19937 random(4);
  for (int round = 0; round < 500; ++round) {
    const auto curve = RandomCurve(random);
    const Point point = RandomCurve(random).start;
    const auto nearest = curve.NearestPoint(point);
    EXPECT_LT(ZR_Distance(curve.PointAt(nearest.t), nearest.point), 1e-9);
    double sampled = 1e9;
    for (int i = 0; i <= 500; ++i) sampled = std::min(sampled, ZR_Distance(curve.PointAt(i / 500.), point));
    EXPECT_LE(ZR_Distance(nearest.point, point), sampled + 1e-9);
    const bool isInside = nearest.t > 0 && nearest.t < 1;
    if (isInside) {
      EXPECT_NEAR(curve.NewtonNearestStep(point, nearest.t), nearest.t, 1e-6);
    }
  }
}
