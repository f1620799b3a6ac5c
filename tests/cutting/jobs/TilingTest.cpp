// Tiles as a grid, and edited by hand.
#include <gmock/gmock.h>

#include <random>

#include "cutting/jobs/TilingEdits.h"
#include "document/objects/ObjectOutput.h"
#include "tests/cutting/Designs.h"

namespace {

using Tiling = CZR_VyrnTilingData;

void ExpectCoveredOnce(const Tiling& tiling) {
  const CZR_DoubleRect all = *ZR_GetTilingArea(tiling);
  long sum = 0;
  for (const auto& [a, active] : tiling.tiles) {
    ASSERT_TRUE(a.Width() > 0 && a.Height() > 0);
    sum += a.Width() * a.Height();
    ASSERT_EQ(std::ranges::count_if(tiling.tiles,
                                    [&a](const auto& b) {
                                      return a.left < b.area.right && b.area.left < a.right && a.top < b.area.bottom &&
                                             b.area.top < a.bottom;
                                    }),
              1);
  }
  ASSERT_EQ(double(sum), all.Width() * all.Height());
}

Tiling Grid(long columns, long rows) {
  Tiling tiling{.columns = {.count = columns}, .rows = {.count = rows}, .tiles = {{{0, 0, 960, 960}}}};
  ZR_RebuildTilingGrid(tiling);
  return tiling;
}

TEST(Tiling, AGridEndsAtTheEdgeHoweverOftenItIsBuilt) {
  const struct {
    Tiling::Axis columns;
    long width;
    std::vector<long> rights;
  } cases[] = {
      {{.count = 3}, 1000, {333, 666, 1000}},
      {{.count = 0}, 1000, {1000}},
      {{.count = 1'000'000'000}, 3, {1, 2, 3}},
      {{.split = Tiling::Fixed}, 298, {99, 198, 298}},
      {{.split = Tiling::Fixed}, 299, {96, 192, 288, 299}},
      {{.split = Tiling::Fixed}, 50, {50}},
      {{.split = Tiling::Fixed, .size = 0.001}, 50, {50}},
      {{.split = Tiling::Custom, .count = 3}, 50, {50}},
  };
  for (const auto& each : cases) {
    Tiling tiling{.columns = each.columns, .tiles = {{{0, 0, each.width, 10}}}};
    for (int again = 0; again < 3; ++again) ZR_RebuildTilingGrid(tiling);
    std::vector<long> rights;
    for (const auto& tile : tiling.tiles) rights.push_back(tile.area.right);
    EXPECT_EQ(rights, each.rights);
  }
}

TEST(Tiling, AnEdgeIsAWholeLineOrOnePieceOfIt) {
  for (const bool isWhole : {true, false}) {
    Tiling tiling = Grid(2, 2);
    EXPECT_FALSE(ZR_FindTileEdge(tiling, {2, 485 / 96.0 + 1e-9}, isWhole));
    const CZR_VyrnTilingEdge edge = ZR_FindTileEdge(tiling, {2, 484 / 96.0 + 1e-9}, isWhole).value();
    EXPECT_FALSE(ZR_MoveTileEdge(tiling, edge, {2, 10}));
    EXPECT_TRUE(ZR_MoveTileEdge(tiling, edge, {2, 1}));
    EXPECT_EQ(tiling.tiles[2].area.top, 96);
    EXPECT_EQ(tiling.tiles[3].area.top, isWhole ? 96 : 480);
    EXPECT_EQ(tiling.columns.split, Tiling::Custom);
  }
  Tiling tiling = Grid(2, 2);
  EXPECT_TRUE(ZR_MoveTileEdge(tiling, ZR_FindTileEdge(tiling, {0, 2}, false).value(), {-2, 2}));
  EXPECT_EQ(tiling.tiles[2].area, (CZR_Rect{-192, 480, 384, 960})) << "the border of a grid takes the grid along";
}

TEST(Tiling, RandomEditsLeaveTheAreaCoveredOnce) {
  std::mt19937 random(1);
  const auto place = [&] { return Point{double(random() % 45) / 4 - 0.5, double(random() % 45) / 4 - 0.5}; };
  Tiling tiling = Grid(3, 2);
  std::array<int, 3> done{};
  for (int step = 0; std::ranges::min(done) < 334 && step < 20000; ++step) {
    const Point at = place();
    const bool isWhole = random() % 3 == 0;
    if (random() % 3 == 0) done[0] += ZR_SplitTiles(tiling, {random() % 2 == 0, isWhole}, at);
    if (const auto edge = ZR_FindTileEdge(tiling, at, isWhole)) done[1] += ZR_MoveTileEdge(tiling, *edge, place());
    done[2] += ZR_RemoveTile(tiling, random() % tiling.tiles.size());
    ASSERT_NO_FATAL_FAILURE(ExpectCoveredOnce(tiling)) << step;
  }
  EXPECT_GE(std::ranges::min(done), 334);
}

// A roll is as wide as the tiles that were cut from it.
TEST(Tiling, NoTileOutgrowsTheMaterialOnceOneWasCut) {
  const Polyline scene{{1, 1}, {31, 1}, {31, 11}, {1, 11}};
  const struct {
    const char* change;
    Polyline shape;
    std::size_t tiles;
    bool keepsSeams;
  } cases[] = {
      {"a mark at its edge", {{1, 1}, {31.3, 1}, {31.3, 11}, {1, 11}}, 5, true},
      {"a wing on each side", {{-3, 1}, {40, 1}, {40, 11}, {-3, 11}}, 8, true},
      {"higher, along the roll", {{1, 1}, {31, 1}, {31, 30}, {1, 30}}, 5, true},
      {"for a larger window", {{1, 1}, {41, 1}, {41, 14.3333}, {1, 14.3333}}, 7, false},
      {"for a smaller window, in a frame", {{0, 0}, {20, 0}, {20, 6.8}, {0, 6.8}}, 4, false},
      {"a small sign instead", {{3, 1}, {8, 1}, {8, 3}, {3, 3}}, 1, false},
  };
  for (const auto& [change, shape, count, keepsSeams] : cases) {
    Design design;
    Tiling& tiling = design.page.tiling;
    design.Add({scene});
    tiling.columns.count = 5;
    ZR_UpdateTilingArea(tiling, design.page);
    ZR_RebuildTilingGrid(tiling);
    const long seam = tiling.tiles[1].area.right, longest = tiling.tiles[4].area.Width();
    tiling.keepsSeams = true;

    design.page.RemoveAllObjects();
    design.Add({shape});
    ZR_UpdateTilingArea(tiling, design.page);
    if (tiling.tiles.size() == 1) ZR_RebuildTilingGrid(tiling);
    EXPECT_EQ(tiling.tiles.size(), count) << change;
    ASSERT_NO_FATAL_FAILURE(ExpectCoveredOnce(tiling)) << change;
    EXPECT_TRUE(CZR_DoubleRect(*ZR_GetTilingArea(tiling)).Contains(design.page.GetRoot().GetBounds())) << change;
    EXPECT_EQ(std::ranges::count(tiling.tiles, seam, [](const auto& tile) { return tile.area.right; }), keepsSeams)
        << change;
    for (const auto& tile : tiling.tiles) EXPECT_LE(double(tile.area.Width()), double(longest) * 1.1) << change;
  }
}

// A comma that was left out has put something a mile away.
TEST(Tiling, ADesignThatReachesFarGetsNoMoreTilesThanAGridCanHave) {
  Design design;
  Tiling& tiling = design.page.tiling;
  tiling = Grid(2, 1);
  tiling.keepsSeams = true;
  design.Add({{{1, 1}, {9, 1}, {9, 9}, {1, 9}}});
  design.Add({{{90000, 2}, {90001, 2}, {90001, 3}}});
  ZR_UpdateTilingArea(tiling, design.page);
  EXPECT_LE(tiling.tiles.size(), std::size_t(kMostTilesInARow) + 2);
  EXPECT_TRUE(CZR_DoubleRect(*ZR_GetTilingArea(tiling)).Contains(design.page.GetRoot().GetBounds()));
}

// Of a damaged file.
TEST(Tiling, ADesignLightYearsWideIsDividedIntoAreas) {
  Design design;
  Tiling& tiling = design.page.tiling;
  tiling.columns.count = 2;
  design.Add({{{1, 1}, {1e30, 1}, {1e30, 9}, {1, 9}}});
  ZR_UpdateTilingArea(tiling, design.page);
  ZR_RebuildTilingGrid(tiling);
  EXPECT_EQ(tiling.tiles.size(), 2u);
  ExpectCoveredOnce(tiling);
}

double AreaOf(const CZR_VyrnPage& page) {
  double twice = 0;
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    ZR_VisitDrawnPaths(object, [&](const CZR_VyrnPath& path) {
      const std::vector<Point> points = path.Flatten({.step = 1});
      double own = 0;
      for (std::size_t i = 1; i < points.size(); ++i)
        own += points[i - 1].x * points[i].y - points[i].x * points[i - 1].y;
      twice += std::abs(own);
    });
  });
  return twice / 2;
}

TEST(Tiling, PagesOfTilesTogetherAreTheDesign) {
  Design design;
  design.Add({Star({2, 2}, 1.9)});
  design.Add({LetterF({8, 7})});
  design.AddCircle({1.5, 8}, 1);
  const std::size_t count = ZR_TilesToPages(design.document, Grid(4, 4));
  EXPECT_LT(count, 16u) << "empty tiles make no page";
  ASSERT_EQ(design.document.GetPageCount(), count + 1);
  EXPECT_EQ(design.document.GetCurrentPage()->GetName(), "Tile " + std::to_string(count));
  double area = 0;
  for (std::size_t i = 1; i <= count; ++i) area += AreaOf(*design.document.GetPage(i));
  EXPECT_NEAR(area / AreaOf(design.page), 1, 0.002);
}

}  // namespace
