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
    const ObjectPtr exact = ZR_Unite(shapes, false), drawn = ZR_UniteAsDrawn(shapes);
    ASSERT_TRUE(exact && drawn);
    EXPECT_EQ(drawn->GetPathList().GetPaths().size(), exact->GetPathList().GetPaths().size());
    EXPECT_LT(DistanceOf(*exact, *drawn), kRounding);
    for (const CZR_VyrnPath* const path : PathsOf(drawn.get())) {
      for (const auto& [start, control1, control2, end] : path->GetSegments()) {
        const Point way = end->position - start->position;
        EXPECT_TRUE(control1 || std::min(std::abs(way.x), std::abs(way.y)) < kRounding || ZR_Length(way) < kSpeck);
      }
    }
    const ObjectPtr asSaved = ZR_UniteAsDrawn(AddShapes(later, unsigned(seed), 0.0005));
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
    const ObjectPtr exact = ZR_Unite(bench.All(), false), drawn = ZR_UniteAsDrawn(bench.All());
    ASSERT_TRUE(exact && drawn);
    EXPECT_LT(DistanceOf(*exact, *drawn), kRounding);
  }
}
