#include "document/objects/VyrnObject.h"
#include "pathops/Booleans.h"
#include "tests/pathops/Figures.h"

namespace {

// Squares and circles, each in a place of its own, and at will a little beside it.
ObjectList AddShapes(Bench& bench, unsigned seed, double beside) {
  std::mt19937 random(seed);
  const auto any = [&random](unsigned most) { return double(random() % (most * 1000)) / 1000; };
  for (int i = 0; i < 6; ++i) {
    const double x = 20 + any(60) + (i % 2 ? beside : -beside), y = 20 + any(60) + beside, size = 5 + any(20);
    i % 2 ? bench.Add(Circle(x, y, size, size / 2)) : bench.Add(Rect(x - size, y - size, x + size, y + size / 2));
  }
  return bench.All();
}

// Of each from the other, at most.
double DistanceOf(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  double distance = 0;
  for (const auto& [one, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
    for (const CZR_VyrnPath* const path : PathsOf(one)) {
      for (const Point at : path->Flatten({.step = 3, .apart = 0})) {
        const auto hit = other->GetPathList().FindNearestHit(at, 5);
        distance = std::max(distance, hit ? hit->distance : 5);
      }
    }
  }
  return distance;
}

}  // namespace

TEST(DrawnCurves, AUnionHasTheLinesAndCurvesOfItsPieces) {
  constexpr double kRounding = 0.1, kSpeck = 0.15;  // units
  for (int seed = 0; seed < 40; ++seed) {
    SCOPED_TRACE(seed);
    Bench bench, later;
    const ObjectList shapes = AddShapes(bench, unsigned(seed), 0);
    const ObjectPtr exact = ZR_Unite(shapes, false), drawn = ZR_Unite(shapes, true);
    ASSERT_TRUE(exact && drawn);
    EXPECT_EQ(drawn->GetPathList().GetPaths().size(), exact->GetPathList().GetPaths().size());
    EXPECT_LT(DistanceOf(*exact, *drawn), kRounding);
    for (const CZR_VyrnPath* const path : PathsOf(drawn.get())) {
      for (const auto& [start, control1, control2, end] : path->GetSegments()) {
        const Point way = end->position - start->position;
        EXPECT_TRUE(control1 || std::min(std::abs(way.x), std::abs(way.y)) < kRounding || ZR_Length(way) < kSpeck);
      }
    }
    const ObjectPtr asSaved = ZR_Unite(AddShapes(later, unsigned(seed), 0.0005), true);
    EXPECT_LT(DistanceOf(*asSaved, *drawn), kRounding);
  }
}

TEST(DrawnCurves, AFilledLineThatIsOpenKeepsItsEnds) {
  constexpr double kRounding = 0.1;  // units
  std::mt19937 random(5);
  const auto any = [&random] { return double(random() % 100000) / 1000; };
  for (int round = 0; round < 400; ++round) {
    SCOPED_TRACE(round);
    Bench bench;
    Corners corners(3 + random() % 3);
    for (Point& at : corners) at = {any(), any()};
    CZR_VyrnObject& open = *bench.Add(OpenLine(corners));
    open.SetOwn(Attributes::FillsOpen, true);
    open.SetOwn(Attributes::FillType, FillType::Color);
    bench.Add(Rect(40, 40, 60, 60));
    const ObjectPtr exact = ZR_Unite(bench.All(), false), drawn = ZR_Unite(bench.All(), true);
    ASSERT_TRUE(exact && drawn);
    EXPECT_LT(DistanceOf(*exact, *drawn), kRounding);
  }
}

TEST(DrawnCurves, ASmallHoleKeepsItsCorners) {
  for (const double size : {1., 3., 20.}) {
    for (const PairOp op : {PairOp::Exclude, PairOp::BackMinusFront}) {
      Bench bench;
      bench.Add(Rect(0, 0, 100, 100));
      bench.Add(Rect(40, 40, 40 + size, 40 + 2 * size));
      const ObjectPtr left = ZR_BuildCombined(bench.All(), op, true).result;
      ASSERT_TRUE(left);
      std::size_t corners = 0;
      for (const CZR_VyrnPath* const path : PathsOf(left.get())) {
        for (const Point at : {Point{40, 40}, {40 + size, 40}, {40 + size, 40 + 2 * size}, {40, 40 + 2 * size}})
          corners += std::ranges::any_of(path->GetPoints(),
                                         [at](const auto& node) { return ZR_Distance(node->position, at) < 0.02; });
        EXPECT_EQ(path->GetPoints().size(), 5u);
      }
      EXPECT_EQ(corners, 4u) << size;
    }
  }
}
