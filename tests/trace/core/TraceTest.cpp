#include "trace/core/Trace.h"

#include <gmock/gmock.h>

#include "core/threads/Job.h"
#include "geometry/Lines.h"
#include "tests/core/Impatient.h"
#include "tests/trace/core/Pictures.h"
#include "trace/core/Boundaries.h"

namespace {

using testing::ElementsAre;

BitPlane Drawn(const std::vector<std::string_view>& rows) {
  return PlaneOf(rows[0].size(), rows.size(), [&](long x, long y) { return rows[y][x] == '#'; });
}

BitPlane Disc(long size, double radius) {
  return PlaneOf(size, size,
                 [=](long x, long y) { return std::hypot(x + 0.5 - size / 2.0, y + 0.5 - size / 2.0) < radius; });
}

BitPlane Rings(long size, double thickness) {
  return PlaneOf(size, size,
                 [=](long x, long y) { return long(std::hypot(x - size / 2.0, y - size / 2.0) / thickness) % 2 == 0; });
}

BitPlane Blobs(long size) {  // with many pixels that touch by a corner
  const BitPlane noise = Noise(size, size, size);
  return PlaneOf(size, size, [&](long x, long y) {
    return std::sin(x / 7.0 + 2 * std::sin(y / 11.0)) + std::cos(y / 6.0 + x / 23.0) + noise.IsInk(x, y) * 0.4 > 0.2;
  });
}

// Pixels that come out wrong though no edge of the bitmap lies within two pixels.
long CountStrayPixels(const BitPlane& ink, const CZR_VyrnPathList& paths, int rule) {
  const BitPlane filled =
      Painted(ink.GetWidth(), ink.GetHeight(), [&](CZR_DrawContext& context) { FillPaths(context, paths, rule); });
  long stray = 0;
  for (long y = 0; y < ink.GetHeight(); ++y)
    for (long x = 0; x < ink.GetWidth(); ++x) {
      bool right = filled.IsInk(x, y) == ink.IsInk(x, y);
      for (int i = 0; i < 25 && !right; ++i) right = ink.IsInk(x + i % 5 - 2, y + i / 5 - 2) != ink.IsInk(x, y);
      stray += !right;
    }
  return stray;
}

double SignedArea(const CZR_VyrnPath& path) {
  const std::vector<Point> points = path.Flatten({.step = 0.5, .apart = 0});
  double area = 0;
  for (std::size_t i = 1; i < points.size(); ++i) area += ZR_Cross(points[i - 1], points[i]) / 2;
  return area;
}

std::size_t CountPaths(const BitPlane& ink, const TraceOptions& options) {
  CZR_VyrnPathList paths;
  EXPECT_TRUE(ZR_Trace(ink, paths, options));
  return paths.GetPaths().size();
}

}  // namespace

TEST(Trace, FilledPathsGiveTheBitmapBack) {
  for (const long size : {63, 64, 65, 256}) {
    const std::pair<const char*, BitPlane> pictures[] = {
        {"disc", Disc(size, size * 0.55)},
        {"rings", Rings(size, 7)},
        {"letters", DiscsAndLetters(size, size)},
        {"blobs", Blobs(size)},
        {"black", Disc(size, size)},
    };
    for (const auto& [name, ink] : pictures)
      for (int policy = 0; policy <= int(TurnPolicy::Random); ++policy) {
        SCOPED_TRACE(testing::Message() << name << ' ' << size << ", policy " << policy);
        CZR_VyrnPathList paths;
        ASSERT_TRUE(ZR_Trace(ink, paths, {.turnPolicy = TurnPolicy(policy)}));
        for (const int rule : {0, 1}) EXPECT_EQ(CountStrayPixels(ink, paths, rule), 0);
      }
  }
}

TEST(Trace, ADiscIsAFewCurves) {
  CZR_VyrnPathList merged, unmerged;
  ZR_Trace(Disc(420, 200), merged);
  ZR_Trace(Disc(420, 200), unmerged, {.optimizeCurves = false});
  EXPECT_LT(merged.GetNodeCount(), 30u);
  EXPECT_GT(unmerged.GetNodeCount(), merged.GetNodeCount());
  EXPECT_NEAR(std::abs(SignedArea(*merged.GetPath(0))) / (M_PI * 200 * 200), 1, 0.005);
}

TEST(Trace, CornersGoByTheThreshold) {
  const struct {
    long side;
    double threshold;
    int corners;
  } cases[] = {{100, 1, 4}, {100, ZR_CornerThreshold(100), 0}, {4, 1, 0}, {4, 0, 4}};
  for (const auto& [side, threshold, corners] : cases) {
    CZR_VyrnPathList paths;
    ZR_Trace(Disc(side, side), paths, {.cornerThreshold = threshold});
    const auto isCorner = [side](const CZR_VyrnPathPoint* node) {
      const auto [x, y] = node->position;
      return node->IsAnchor() && (x == 0 || x == side) && (y == 0 || y == side);
    };
    EXPECT_EQ(std::ranges::count_if(paths.GetPath(0)->GetPoints(), isCorner), corners) << side << ' ' << threshold;
  }
}

TEST(Trace, SpecksGoByTheirArea) {
  const BitPlane specks = Drawn({"#..##..###..###",  //
                                 "............#.#",  //
                                 "............###"});
  const std::pair<long, std::size_t> cases[] = {{0, 5}, {1, 3}, {2, 2}, {3, 1}, {8, 1}, {9, 0}};
  for (const auto& [size, paths] : cases) EXPECT_EQ(CountPaths(specks, {.despeckleSize = size}), paths) << size;
}

TEST(Trace, ThePolicyDecidesAboutDiagonals) {
  const BitPlane twoSpecks = Drawn({"#.", ".#"}), twoHoles = Drawn({"####", "#.##", "##.#", "####"});
  const struct {
    TurnPolicy policy;
    std::size_t specks, holes;
  } cases[] = {{TurnPolicy::Black, 1, 2}, {TurnPolicy::White, 2, 1},    {TurnPolicy::Left, 2, 2},
               {TurnPolicy::Right, 1, 1}, {TurnPolicy::Minority, 1, 1}, {TurnPolicy::Majority, 2, 2}};
  for (const auto& [policy, specks, holes] : cases) {
    EXPECT_EQ(CountPaths(twoSpecks, {policy, 0}), specks) << int(policy);
    EXPECT_EQ(CountPaths(twoHoles, {policy, 0}), 1 + holes) << int(policy);
  }
}

TEST(Trace, HolesFollowTheirOutlineAndRunAgainstIt) {
  const BitPlane ink = Drawn({"###########.###",  //
                              "#...#.....#.#.#",  //
                              "#.#.#.###.#.###",  //
                              "#...#.#.#.#....",  //
                              "#####.###.#....",  //
                              "#####.....#....",  //
                              "###########...."});
  CZR_VyrnPathList paths;
  ZR_Trace(ink, paths, {.despeckleSize = 0, .cornerThreshold = -1});
  std::vector<long> areas;
  for (const auto& path : paths.GetPaths()) areas.push_back(std::lround(SignedArea(*path)));
  EXPECT_THAT(areas, ElementsAre(77, -25, -9, 9, -1, 1, 9, -1));
}

TEST(Trace, NoiseNestsAsItsPolygonsDoAndGivesOnlyNumbers) {
  for (int policy = 0; policy <= int(TurnPolicy::Random); ++policy) {
    const BitPlane noise = Noise(70, 40, policy);
    const TraceOptions options{TurnPolicy(policy), policy % 2};
    const std::vector<Boundary> boundaries = *ZR_FindBoundaries(noise, options, nullptr);
    std::vector<std::vector<Point>> polygons;
    for (const Boundary& boundary : boundaries) {
      const Point inside{boundary.points[0].x + 0.5, boundary.points[0].y - 0.5};
      int parent = int(polygons.size()) - 1;
      while (parent >= 0 && !ZR_PolygonContains(polygons[parent], inside)) --parent;
      ASSERT_EQ(boundary.parent, parent);
      ASSERT_EQ(boundary.isHole, parent >= 0 && !boundaries[parent].isHole);
      polygons.emplace_back();
      for (const auto [x, y] : boundary.points) polygons.back().push_back({double(x), double(y)});
    }

    CZR_VyrnPathList paths;
    ZR_Trace(noise, paths, options);
    ASSERT_EQ(paths.GetPaths().size(), boundaries.size());
    for (const auto& path : paths.GetPaths()) {
      ASSERT_EQ(path->GetFirstPoint()->position, path->GetLastPoint()->position);
      for (const auto* node : path->GetPoints()) ASSERT_TRUE(CZR_DoubleRect(-20, -20, 90, 60).Contains(node->position));
    }
  }
}

TEST(Trace, NestsAThousandDeep) {
  constexpr long kMiddle = 1000;
  const BitPlane squares = PlaneOf(2 * kMiddle + 1, 2 * kMiddle + 1, [](long x, long y) {
    return std::max(std::abs(x - kMiddle), std::abs(y - kMiddle)) % 2 == 0;
  });
  EXPECT_EQ(CountPaths(squares, {}), 1000u);
}

TEST(Trace, CancelLeavesTheListAsItWas) {
  for (const int looks : {0, 66}) {  // while walking, and while fitting
    Impatient progress(looks);
    CZR_VyrnPathList paths;
    paths.AddRect({0, 0, 1, 1});
    EXPECT_FALSE(ZR_Trace(Rings(64, 4), paths, {}, &progress));
    EXPECT_EQ(paths.GetPaths().size(), 1u);
  }
}

TEST(Trace, InkGoesByLevelAndCrop) {
  const auto row = [](const BitPlane& plane) {
    std::string text;
    for (long x = 0; x < plane.GetWidth(); ++x) text += plane.IsInk(x, 0) ? '#' : '.';
    return text;
  };
  CZR_Image grey(4, 1, 8), color(2, 1, 32);
  std::ranges::copy(Bytes{0, 127, 128, 255}, grey.GetPixelAddress(0, 0));
  std::ranges::copy(Bytes{255, 126, 0, 255, 255, 127, 0, 0}, color.GetPixelAddress(0, 0));
  const CZR_Rect inner{1, 0, 3, 1}, beyond{-2, 0, 6, 3}, none{};
  EXPECT_EQ(row(ZR_InkOf(grey)), "##..");
  EXPECT_EQ(row(ZR_InkOf(color)), "#.");
  EXPECT_EQ(row(ZR_InkOf(grey, 127, &inner)), "#.");
  EXPECT_EQ(row(ZR_InkOf(grey, 128, &beyond)), "..###...");
  EXPECT_EQ(CountPaths(ZR_InkOf(grey, 127, &none), {}), 0u);
  EXPECT_EQ(CountPaths(ZR_InkOf(CZR_Image()), {}), 0u);
}
