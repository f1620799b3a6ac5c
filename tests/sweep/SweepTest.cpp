/*
 * Sweeps random, layered, repeated and malformed outlines and holds the results against answers
 * reached another way: areas from Clipper, pieces swept one by one, unions built up layer by
 * layer, or areas worked out by hand. Swept and AreaOf do the shared work; EdgesOf serves the
 * tests that demand the same edges and not just the same area. The random generators have fixed
 * seeds, so a failure repeats. The last test leaves shapes aside and follows one Path through
 * conversion to polylines and back to curves.
 */
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <numbers>
#include <polyclipping/clipper.hpp>
#include <random>

#include "geometry/Lines.h"
#include "sweep/Layers.h"

namespace {

using namespace Sweep;
using Rings = std::vector<Path::Polyline>;

Shape Swept(const Shape& source, FillRule rule) {
  Shape shape;
  EXPECT_TRUE(shape.SweepFrom(source, rule));
  return shape;
}

// Sums half the cross product of the ends of each directed edge. The order of the edges does not
// matter, so no ring has to be traced first, and holes subtract themselves because they run the
// other way.
double AreaOf(const Shape& shape) {
  double area = 0;
  for (const auto [start, end] : shape.GetEdges())
    area -= ZR_Cross(shape.GetPoints()[start], shape.GetPoints()[end]) / 2;
  return area;
}

// On a grid far finer than the sweep's. Its windings count the other way round.
double ClipperArea(const Rings& rings, FillRule rule) {
  // Clipper calculates with integers. A side of 1 becomes 65536, so an area has to be divided by
  // this factor twice.
  constexpr double kFine = 1 << 16;
  ClipperLib::Clipper clipper;
  for (const auto& ring : rings) {
    ClipperLib::Path path;
    for (const Point at : ring) path.emplace_back(std::llround(at.x * kFine), std::llround(at.y * kFine));
    clipper.AddPath(path, ClipperLib::ptSubject, true);
  }
  ClipperLib::Paths united;
  // Whatever is not EvenOdd is counted as Positive here, which suits the two rules that the caller
  // passes.
  clipper.Execute(ClipperLib::ctUnion, united,
                  rule == FillRule::EvenOdd ? ClipperLib::pftEvenOdd : ClipperLib::pftNegative);
  double area = 0;
  for (const auto& path : united) area += ClipperLib::Area(path) / kFine / kFine;
  return area;
}

// Edges meet only at points that they share.
bool IsPlanar(const Shape& shape) {
  const auto points = shape.GetPoints();
  for (const auto& a : shape.GetEdges()) {
    // Stopping at `a` itself compares each pair once. It relies on GetEdges giving the same
    // storage at each call.
    for (const auto* b = shape.GetEdges().data(); b != &a; ++b) {
      const int shared = (a.start == b->start || a.start == b->end) + (a.end == b->start || a.end == b->end);
      // Two shared ends mean the same edge twice, or one that runs back over another.
      if (shared == 2) return false;
      if (shared == 0 && ZR_SegmentsTouch(points[a.start], points[a.end], points[b->start], points[b->end]))
        return false;
    }
  }
  return true;
}

TEST(Sweep, RandomPolygonsComeOutClean) {
  std::mt19937 random(1);
  const struct {
    unsigned places;
    double size;
  } kinds[] = {{4, 64}, {2048, 64}, {12, 12. / 32}};  // shared edges; anywhere; all within a few steps
  int unlike = 0;
  // Setting ZR_THOROUGH in the environment, to whatever value, runs a hundred times as many
  // rounds.
  const int rounds = std::getenv("ZR_THOROUGH") ? 30000 : 300;
  for (int round = 0; round < rounds; ++round) {
    SCOPED_TRACE(round);
    const auto [places, size] = kinds[round % 3];
    const auto any = [&, places = places, size = size] {
      // Gives one of places + 1 evenly spaced values about 0: with 4 places and a size of 64 these
      // are -32, -16, 0, 16 and 32. The third kind has places 1/32 apart.
      return size * (double(random() % (places + 1)) / places - 0.5);
    };
    Rings rings(1 + random() % 3);
    double length = 0;
    for (auto& ring : rings) {
      ring.resize(3 + random() % 6);
      for (Point& at : ring) at = {any(), any()};
      // Moving points to a grid changes an area in proportion to the outline, so the tolerance
      // grows with the total length: 128 units of outline allow a difference of 2.
      for (std::size_t i = 0; i < ring.size(); ++i) length += ZR_Distance(ring[i], ring[(i + 1) % ring.size()]);
    }
    for (const FillRule rule : {FillRule::EvenOdd, FillRule::Positive}) {
      const Shape shape = Swept(Shape(rings), rule);
      ASSERT_TRUE(shape.IsBalanced());
      ASSERT_TRUE(IsPlanar(shape));
      // Differences are tallied and not asserted, since the limit after the loop allows one for
      // every 300 rounds.
      unlike += std::abs(AreaOf(shape) - ClipperArea(rings, rule)) > length / 64;
      Path path;
      shape.TraceToPath(path);
      path.Convert(1);
      // Tracing to a path and reading it back must neither lose nor split an edge.
      ASSERT_EQ(Shape(path.GetPolylines()).GetEdges().size(), shape.GetEdges().size());
      ASSERT_NEAR(AreaOf(Shape(path.GetPolylines())), AreaOf(shape), 1e-9);
    }
  }
  EXPECT_LE(unlike, rounds / 300);  // Clipper now and then turns a part of its result round
}

// Sorted coordinates in place of point indices make two shapes comparable whatever order their
// points and edges are stored in. Direction still counts.
std::vector<std::array<double, 4>> EdgesOf(const Shape& shape, Point moved = {}) {
  std::vector<std::array<double, 4>> edges;
  for (const auto& edge : shape.GetEdges()) {
    const Point from = shape.GetPoints()[edge.start] + moved, to = shape.GetPoints()[edge.end] + moved;
    edges.push_back({from.x, from.y, to.x, to.y});
  }
  std::ranges::sort(edges);
  return edges;
}

// Many lines are swept in strips, which some of them cross, and a few cross them all.
TEST(Sweep, ManyTogetherGiveWhatEachGivesAlone) {
  std::mt19937 random(3);
  for (const unsigned height : {20, 300, 30000}) {
    Shape all;
    std::vector<std::array<double, 4>> expected;
    for (int i = 0; i < 800; ++i) {
      // Ordinary cells stand 100 apart across and 30 down, while their triangles reach less than
      // 62.5 across and 25 down. The eight tall ones stand from x = 2000 on. So no cell touches
      // another, and sweeping them together must change nothing.
      const bool isTall = i % 100 == 0;  // and beside the others
      const Point place{i % 20 * 100. + isTall * (2000. + i), i / 20 * 30.};
      Rings rings(isTall ? 1 : 20), moved;
      for (auto& ring : rings) {
        const unsigned size = isTall ? 2000 : 160, tall = isTall ? height * 32 : size;
        const Point corner{double(random() % (2001 - size)) / 32, isTall ? 0 : double(random() % 640) / 32};
        for (int k = isTall ? 10 : 3; k > 0; --k) {
          // Corners are whole 32nds and places are whole numbers, so moving a ring rounds nothing
          // and the results can be compared exactly.
          ring.push_back(corner + Point{double(random() % size), double(random() % tall)} * (1. / 32));
        }
        // The copy in `moved` is shifted; `ring` stays where it is, to be swept alone.
        for (Point& at : moved.emplace_back(ring)) at = at + place;
      }
      all.Append(Shape(moved));
      std::ranges::copy(EdgesOf(Swept(Shape(rings), FillRule::EvenOdd), place), std::back_inserter(expected));
    }
    std::ranges::sort(expected);
    // 792 cells of 20 triangles and 8 rings of 10 corners come to 47,600 edges, enough for the
    // strips to be used.
    ASSERT_GT(all.GetEdges().size(), 40'000);
    EXPECT_TRUE(EdgesOf(Swept(all, FillRule::EvenOdd)) == expected) << height;
  }
}

// What is seen of opaque polygons on one another is what each adds to those in front of it. Many lines take several
// strips.
TEST(Sweep, OfEachLayerWhatLiesUnderNoOtherIsSeen) {
  std::mt19937 random(5);
  for (int round = 0; round < 100; ++round) {
    SCOPED_TRACE(round);
    const bool isLarge = round == 0;
    std::vector<Shape> layers(isLarge ? 20 : 6);
    double length = 0;
    for (Shape& layer : layers) {
      const int corners = isLarge ? 1500 : 3 + int(random() % 5);
      const Point middle{double(random() % 40), double(random() % 40)};
      const double radius = 5 + double(random() % 40);
      Rings ring(1);
      for (int i = 0; i < corners; ++i) {
        const double turn = 2 * std::numbers::pi * i / corners;
        ring[0].push_back(middle + Point{std::cos(turn), std::sin(turn)} * radius);
      }
      length += 2 * std::numbers::pi * radius;
      layer = Swept(Shape(ring), FillRule::EvenOdd);
    }
    // Later layers lie in front, so the first one behind the index past the end is the topmost at
    // that place.
    const auto seen = FindSeen(layers, [&](const Pile& pile, Pile& found) {
      if (const auto first = pile.FindBehind(layers.size())) found.Toggle(*first);
    });
    Shape front;
    for (std::size_t i = layers.size(); i-- > 0;) {
      const double before = AreaOf(front);
      front.Append(layers[i]);
      front = Swept(front, FillRule::Positive);
      // An empty entry in `seen` means that the layer is seen as it was given. If the layers in
      // front cover 10 and cover 14 together with this one, 4 of it must be seen.
      ASSERT_NEAR(AreaOf(seen[i] ? seen[i]->shape : layers[i]), AreaOf(front) - before, length / 64) << i;
    }
  }
}

// Compared with one another, they would take minutes.
TEST(Sweep, ThousandsOfCopiesOnOneAnotherAreQuick) {
  Path::Polyline ring;
  for (int i = 0; i < 60; ++i) ring.push_back(Point{std::cos(i * 0.1), -std::sin(i * 0.1)} * 100);
  // The number of copies is odd, so that EvenOdd fills what a single ring fills; an even number
  // would cancel out.
  const Shape once(Rings{ring}), often(Rings(20'001, ring));
  for (const FillRule rule : {FillRule::EvenOdd, FillRule::NonZero}) {
    EXPECT_TRUE(EdgesOf(Swept(often, rule)) == EdgesOf(Swept(once, rule)));
  }
}

TEST(Sweep, RefusesWhatItCannotCount) {
  Shape open, result;
  // One edge with no way back leaves its ends unbalanced. The other two sources fail by their
  // coordinates, one far too large and one not a number.
  open.AppendEdge(open.AppendPoint({0, 0}), open.AppendPoint({1, 1}));
  for (const Shape& source :
       {open, Shape(Rings{{{0, 0}, {1e9, 0}, {0, 1}}}), Shape(Rings{{{0, 0}, {NAN, 0}, {0, 1}}})}) {
    EXPECT_FALSE(result.SweepFrom(source, FillRule::EvenOdd));
    EXPECT_TRUE(result.GetPoints().empty());
    EXPECT_FALSE(result.BuildOffset(source, Join::Round, 1, 10));
  }
}

TEST(Sweep, GrowsAndShrinks) {
  const Rings square{{{0, 0}, {0, 100}, {100, 100}, {100, 0}}}, wedge{{{0, 0}, {400, 0}, {0, 300}}};
  const Rings touching{square[0], {{100, 100}, {100, 200}, {200, 200}, {200, 100}}};
  // A mitred corner reaches 50 * sqrt(2), about 70.7, from the old one. A limit of 60 cuts off a
  // right-angled tip 10.7 high, whose area is its height squared: about 115 for each of four
  // corners.
  const double tip = 50 * std::sqrt(2) - 60;
  // The wedge has an inscribed circle of radius 100, so shrinking it by 50 halves its sides and
  // leaves a quarter of 60000. The touching squares grow to 120 by 120 and overlap in 20 by 20,
  // which must be counted once.
  const struct {
    const Rings& rings;
    Join join;
    double distance, limit, area, within;
  } cases[] = {{square, Join::Bevel, 50, 0, 35000, 0},
               {square, Join::Miter, 50, 1000, 40000, 0},
               {square, Join::Miter, 50, 60, 40000 - 4 * tip * tip, 3},
               {square, Join::Round, 50, 0, 30000 + 2500 * 10 / 3., 60},  // parabolas
               {wedge, Join::Round, 10, 0, 72000 + 100 * std::numbers::pi, 15},
               {wedge, Join::Miter, -50, 1000, 15000, 3},
               {square, Join::Bevel, -60, 0, 0, 0},
               {touching, Join::Miter, 10, 1000, 2 * 14400 - 400, 0},
               {touching, Join::Miter, -10, 1000, 2 * 6400, 0}};
  for (const auto& [rings, join, distance, limit, area, within] : cases) {
    Shape grown;
    // The rings above run in different directions. Sweeping them first gives them one direction,
    // on which growing and shrinking depend; the sweep of the result unites what overlaps.
    ASSERT_TRUE(grown.BuildOffset(Swept(Shape(rings), FillRule::EvenOdd), join, distance, limit));
    EXPECT_NEAR(AreaOf(Swept(grown, FillRule::Positive)), area, within) << distance;
  }
}

TEST(SweepPath, CommandsBecomePolylinesAndCurvesAgain) {
  Path path;
  path.Close();
  // With no sub-path open, the first LineTo starts one at its own point, as the first polyline
  // shows.
  path.LineTo({0, 0});
  path.LineTo({3, 0});
  path.ConvertWithSpacing(0.25);
  path.CubicTo({9, 9}, {9, 9}, {5, 5});  // a conversion has ended the sub-path
  EXPECT_EQ(path.GetPolylines()[0], (Path::Polyline{{0, 0}, {1, 0}, {2, 0}, {3, 0}}));
  path.CubicTo({5, 50}, {60, 90}, {100, 90});
  path.Close();
  path.ConvertWithSpacing(0.2);
  path.FitCurves(0.2);
  const auto commands = path.GetCommands();
  EXPECT_LE(commands.size(), 8);
  // A straight run from 0 to 3 becomes one cubic, whose first control point lies a third of the
  // way along, at 1.
  EXPECT_NEAR(commands[1].control1.x, 1, 1e-9);
  EXPECT_EQ(commands[2].kind, PathCommand::Move);
  // The corner where the open end was closed has to survive the fitting exactly.
  EXPECT_EQ(commands.end()[-3].end, (Point{100, 90}));
  EXPECT_EQ(commands.back().kind, PathCommand::Close);
}

}  // namespace
