// Welding, sweeping and nesting beside bare Clipper; simplifying and joining at two sizes, ten times apart.
#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>
#include <numeric>
#include <random>

#include "document/objects/VyrnObject.h"
#include "pathops/Join.h"
#include "pathops/Offset.h"
#include "pathops/Simplify.h"
#include "pathops/nest/Placement.h"
#include "sweep/Shape.h"

namespace {

// Overlapping, as near each other for any count; of 1,000, each is half an inch wide.
ObjectPtr MakeCircles(long count) {
  // The size shrinks with the root of the count, which keeps the total area the same: 48 for 1,000
  // circles, 24 for 4,000, 4.8 for 100,000.
  const double size = 48 * std::sqrt(1000. / double(count));
  // The default seed gives the same circles in every run and every row, so that times can be
  // compared.
  std::mt19937 random;
  ObjectPtr folder = ZR_NewContainer(ObjectKind::Folder);
  for (long i = 0; i < count; ++i) {
    const double x = double(random() % 110400) / 100, y = double(random() % 110400) / 100;
    folder->AddChild(ZR_NewShape())->GetPathList().AddCircle({x, y, x + size, y + size});
  }
  return folder;
}

IntPolygons CirclePolygons() {
  const ObjectPtr circles = MakeCircles(1000);
  IntPolygons polygons;
  // Every circle is a single closed outline, so the first polygon is all of it.
  for (const ObjectPtr& circle : circles->GetChildren()) polygons.push_back(ClipperBridge::Read(*circle)->closed[0]);
  return polygons;
}

void UnionFloor(benchmark::State& state) {
  const IntPolygons polygons = CirclePolygons();
  for (auto _ : state) {
    // Made anew in each round, because a Clipper object keeps the paths it was given and would
    // gather them up.
    ClipperLib::Clipper clipper;
    clipper.AddPaths(polygons, ClipperLib::ptSubject, true);
    IntPolygons united;
    clipper.Execute(ClipperLib::ctUnion, united, ClipperLib::pftNonZero);
  }
}

void Weld(benchmark::State& state) {
  const ObjectPtr circles = MakeCircles(state.range(1));
  // The first argument is the flag for simplifying, the second the number of circles.
  for (auto _ : state) ZR_Unite(ObjectList{circles.get()}, state.range() != 0);
}

void Offset(benchmark::State& state) {
  const ObjectPtr circles = MakeCircles(1000);
  for (auto _ : state)
    ZR_Offset(ObjectList{circles.get()}, {.join = OffsetJoin::Round, .distance = 9.6, .simplify = false});
}

// Each circle by itself, as the Offset dialog does it. Half of them take half as long.
void OffsetEach(benchmark::State& state) {
  const ObjectPtr circles = MakeCircles(state.range());
  for (auto _ : state)
    CZR_VyrnObjectUtilsOffset(ObjectList{circles.get()}).OffsetEach({.join = OffsetJoin::Round, .distance = 9.6});
}

void OffsetEachFloor(benchmark::State& state) {
  const IntPolygons polygons = CirclePolygons();
  for (auto _ : state) {
    for (const IntPolygon& polygon : polygons) {
      ClipperLib::ClipperOffset offset(2, 25);
      IntPolygons grown;
      offset.AddPath(polygon, ClipperLib::jtRound, ClipperLib::etClosedPolygon);
      // In Clipper's whole units. It equals the 9.6 of the rows above if kClipperScale is 100, so
      // the two have to change together.
      offset.Execute(grown, 960);
    }
  }
}

void SweepCircles(benchmark::State& state) {
  std::vector<Sweep::Path::Polyline> rings;
  for (const IntPolygon& polygon : CirclePolygons()) {
    rings.emplace_back();
    // Dividing by the scale brings Clipper's whole numbers back to the program's units.
    for (const auto& at : polygon) rings.back().push_back(Point{double(at.X), double(at.Y)} * (1 / kClipperScale));
  }
  const Sweep::Shape source(rings);
  for (auto _ : state) Sweep::Shape().SweepFrom(source, Sweep::FillRule::EvenOdd);
}

void SimplifySubPaths(benchmark::State& state) {
  // One shape with a sub-path for every circle, so the work is within a single object.
  const ObjectPtr circles = MakeCircles(state.range()), merged = ZR_Merge(ObjectList{circles.get()});
  for (auto _ : state) ZR_PlanSimplifying(ObjectList{merged.get()}, 0.1);
}

void SimplifyLine(benchmark::State& state) {
  const ObjectPtr line = ZR_NewShape();
  // Nodes on one straight line, one more than the argument: 10 gives 0, 96 and so on to 960, where
  // the nine inner nodes add nothing to the form.
  for (long i = 0; i <= state.range(); ++i) line->GetPathList().LineTo(96. * double(i), 0);
  line->GetPathList().EndPath(PathEnd::Open);
  for (auto _ : state) ZR_PlanSimplifying(ObjectList{line.get()}, 0);
}

void JoinSegments(benchmark::State& state) {
  // Rows of 300 points, every other one backwards, so that points next in number are 3 apart even
  // where a row ends: 299 is at (897, 0) and 300 at (897, 3).
  const auto at = [](long i) { return Point{double(i / 300 % 2 ? 299 - i % 300 : i % 300) * 3, double(i / 300) * 3}; };
  std::vector<long> order(std::size_t(state.range(0)));
  std::iota(order.begin(), order.end(), 0);
  // Shuffled, but alike in every run: neighbors in the chain are seldom neighbors in the folder.
  std::ranges::shuffle(order, std::mt19937());
  // Declared outside the loop so that what is left of one round is freed when the next folder
  // replaces it, while the clock is paused.
  ObjectPtr folder;
  for (auto _ : state) {
    state.PauseTiming();
    folder = ZR_NewContainer(ObjectKind::Folder);
    for (const long i : order) {
      CZR_VyrnPathList& paths = folder->AddChild(ZR_NewShape())->GetPathList();
      // Segment i ends exactly where segment i + 1 starts, so the segments form one chain.
      for (const Point end : {at(i), at(i + 1)}) paths.LineTo(end.x, end.y);
      paths.EndPath(PathEnd::Open);
    }
    state.ResumeTiming();
    if (state.range(1)) {
      ZR_JoinPaths(ObjectList{folder.get()});
    } else {
      folder.reset();  // the floor: joining deletes them, too
    }
  }
}

IntPolygons MakeHulls() {
  IntPolygons hulls(50);
  for (std::size_t i = 0; i < hulls.size(); ++i) {
    for (int k = 0; k < 60; ++k) {
      const double angle = k * std::numbers::pi / 30;
      // Ellipses whose half width grows from 400 to 645 while the half height stays 450, so no two
      // hulls are the same.
      hulls[i].emplace_back(std::llround(std::cos(angle) * (400 + 5 * double(i))), std::llround(std::sin(angle) * 450));
    }
  }
  return hulls;
}

// Of 1,225 pairs, every 25th.
void NestFloorOfA25th(benchmark::State& state) {
  const IntPolygons hulls = MakeHulls();
  IntPolygons sum;
  for (auto _ : state) {
    // 49 pairs of neighbors; 50 hulls make 50 * 49 / 2 = 1,225 pairs, so 25 times this row stands
    // for them all.
    for (std::size_t i = 1; i < hulls.size(); ++i) ClipperLib::MinkowskiSum(hulls[i - 1], hulls[i], sum, true);
  }
}

void NestRun(benchmark::State& state) {
  const IntPolygons hulls = MakeHulls();
  // Not seeded again between rounds: each goes on from where the last one left the generator.
  std::mt19937 random;
  for (auto _ : state) ZR_PlaceParts(hulls, {1152, 1152}, 4, random, [](std::size_t, std::size_t) { return true; });
}

// Has no semicolon, so that arguments can be chained after it.
#define MEASURE(name) BENCHMARK(name)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()
MEASURE(UnionFloor);
MEASURE(Weld)->ArgNames({"simplified", "circles"})->ArgsProduct({{0, 1}, {1000, 6250, 25000, 100000}});
MEASURE(Offset);
MEASURE(OffsetEachFloor);
MEASURE(OffsetEach)->Arg(1000)->Arg(4000)->Arg(16000);
MEASURE(SweepCircles);
MEASURE(SimplifySubPaths)->Arg(1000)->Arg(10000);
MEASURE(SimplifyLine)->Arg(10)->Arg(100);
// The count is fixed because paused time does not count: left to itself, the library might add
// many rounds with their slow setup.
MEASURE(JoinSegments)->ArgNames({"", "joined"})->ArgsProduct({{10000, 100000}, {0, 1}})->Iterations(5);
MEASURE(NestFloorOfA25th);
MEASURE(NestRun);

}  // namespace
