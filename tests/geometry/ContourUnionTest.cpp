// What contours fill by winding must be what is left fills by even and odd, without a line inside.
#include "geometry/ContourUnion.h"

#include <gtest/gtest.h>

#include "geometry/VyrnPathList.h"

namespace {

struct Contour {
  CZR_DoubleRect box;
  bool isRound = false, isReversed = false;
};

struct Case {
  const char* name;
  std::vector<Contour> contours;
  std::size_t wanted;  // sub-paths
  Nested nested = Nested::Stay;
  bool byWinding = true;  // else they stay as they are
};

void Fill(CZR_VyrnPathList& paths, const std::vector<Contour>& contours) {
  for (const auto& [box, isRound, isReversed] : contours) {
    CZR_VyrnPath& path = isRound ? paths.AddEllipse(box) : paths.AddRect(box);
    if (isReversed) path.Reverse();
  }
}

int WindingAt(const CZR_VyrnPathList& paths, Point at) {
  int winding = 0;
  for (const auto& path : paths.GetPaths()) {
    const std::vector<Point> line = path->Flatten({.step = 0.2, .apart = 0});
    for (std::size_t i = 0; i < line.size(); ++i) {
      const Point a = line[i], b = line[(i + 1) % line.size()];
      if ((a.y > at.y) == (b.y > at.y) || a.x + (b.x - a.x) * (at.y - a.y) / (b.y - a.y) < at.x) continue;
      winding += b.y > a.y ? 1 : -1;
    }
  }
  return winding;
}

}  // namespace

TEST(ContourUnion, FillsWhatWindingFills) {
  const CZR_DoubleRect stem{40, 0, 50, 100}, bar{20, 30, 70, 40};
  const Case cases[] = {
      {"a cross", {{stem}, {bar}}, 1},
      {"a bar that ends within the stem", {{stem}, {{45, 30, 70, 40}}}, 1},
      {"a bar that shares an edge", {{stem}, {{45, 0, 70, 10}}}, 1},
      {"the same twice, and a bar", {{stem}, {stem}, {bar}}, 1},
      {"a bowl with its hole at a stem", {{stem}, {{42, 20, 90, 80}, true}, {{55, 35, 80, 65}, true, true}}, 2},
      {"two rounds", {{{0, 0, 60, 60}, true}, {{30, 10, 90, 70}, true}}, 1},
      {"two with one edge between them", {{stem}, {{50, 0, 70, 100}}}, 1},
      {"a hole, whichever way it runs", {{{0, 0, 60, 60}}, {{20, 20, 40, 40}}}, 2, Nested::Stay, false},
      {"one within another, of a font that overlaps", {{{0, 0, 60, 60}}, {{20, 20, 40, 40}}}, 1, Nested::Join},
      {"a hole of such a font", {{{0, 0, 60, 60}}, {{20, 20, 40, 40}, false, true}}, 2, Nested::Join},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    CZR_VyrnPathList before, after;
    Fill(before, each.contours);
    Fill(after, each.contours);
    ZR_UniteContours(after, each.nested);
    EXPECT_EQ(after.GetPaths().size(), each.wanted);
    for (const auto& path : after.GetPaths()) EXPECT_TRUE(path->IsClosed());
    for (double x = 0.513; x < 100 && each.byWinding; x += 3)
      for (double y = 0.517; y < 100; y += 3)
        EXPECT_EQ(WindingAt(after, {x, y}) % 2 != 0, WindingAt(before, {x, y}) != 0) << x << " " << y;
  }
}

TEST(ContourUnion, KeepsCurves) {
  CZR_VyrnPathList paths;
  Fill(paths, {{{0, 0, 60, 60}, true}, {{25, 50, 35, 90}}});
  ZR_UniteContours(paths, Nested::Stay);
  ASSERT_EQ(paths.GetPaths().size(), 1u);
  EXPECT_EQ(paths.GetNodeCount(), 7u);  // three of the round, two crossings, two corners
  for (const double angle : {0., 1., 2.5, 4.}) {
    const Point at{30 + 30 * std::cos(angle), 30 - 30 * std::sin(angle)};
    EXPECT_LT(paths.FindNearestHit(at)->distance, 0.01);
  }
}
