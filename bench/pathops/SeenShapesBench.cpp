// What is seen of shapes that lie on each other, beside a union of them all; each at three sizes, four times apart.
#include <benchmark/benchmark.h>

#include <cmath>

#include "document/objects/VyrnObject.h"
#include "pathops/ClipperBridge.h"
#include "pathops/SeenShapes.h"

namespace {

// Times ZR_FindSeenShapes on four arrangements: shapes apart, dots on a ground, a chain of
// overlapping circles, and stacked layers. Each maker returns a Sheet, which owns its shapes and
// lists them in the order they were added. See and UnionFloor take the maker as a template
// argument and call it before their loop, so both work on the same shapes and building them is not
// timed.
constexpr double kSheet = 960;

// A ring of curves that goes in and out, `waves` times.
void AddWavy(CZR_VyrnObject& shape, Point center, double radius, int waves) {
  CZR_VyrnPathList& paths = shape.GetPathList();
  // A step is half a wave, so 2 * waves steps go once round; `out` is a share of the radius.
  const auto at = [&](double step, double out) {
    const double angle = step * M_PI / waves;
    return center + Point{std::cos(angle), std::sin(angle)} * (radius * out);
  };
  paths.MoveTo(PathEnd::Close, at(0, 1).x, at(0, 1).y);
  for (int i = 0; i < 2 * waves; ++i) {
    // Even curves go in from 1 to 0.9 of the radius and odd ones back out. With 3 waves there are
    // six curves of 60 degrees, and the last ends where the first began.
    const Point first = at(i + 0.3, i % 2 ? 0.9 : 1), second = at(i + 0.7, i % 2 ? 1 : 0.9),
                end = at(i + 1, i % 2 ? 1 : 0.9);
    paths.CurveTo(first.x, first.y, second.x, second.y, end.x, end.y);
  }
  paths.EndPath(PathEnd::Close);
}

class Sheet {
 public:
  CZR_VyrnObject& Add(unsigned color) {
    CZR_VyrnObject& shape = *m_folder->AddChild(ZR_NewShape());
    shape.SetFillColor(CZR_Color(color));
    // Taken before the shape joins the list, so the first gets 0 and the order matches the place
    // in the list.
    shape.SetTreeOrder(long(m_shapes.size()));
    m_shapes.push_back(&shape);
    return shape;
  }
  void AddRows(long count, double size) {
    const long columns = std::lround(std::sqrt(count));
    // For 625 shapes there are 25 columns 38.4 apart. A size of 0.4 then gives a radius of 15.36,
    // less than half the gap, so neighbors stay apart.
    const double apart = kSheet / double(columns);
    for (long i = 0; i < count; ++i)
      AddWavy(Add(1), Point{double(i % columns) + 0.5, double(i / columns) + 0.5} * apart, size * apart, 3);
  }
  const ObjectList& GetShapes() const { return m_shapes; }

 private:
  // Keeps the shapes alive; the list below merely points at them.
  ObjectPtr m_folder = ZR_NewContainer(ObjectKind::Folder);
  ObjectList m_shapes{};
};

Sheet Apart(long count) {
  Sheet sheet;
  sheet.AddRows(count, 0.4);
  return sheet;
}

Sheet DotsOnGround(long count) {
  Sheet sheet;
  // Added before the dots, so it has tree order 0, and in a color other than theirs.
  sheet.Add(2).GetPathList().AddRect({0, 0, kSheet, kSheet});
  sheet.AddRows(count, 0.4);
  return sheet;
}

Sheet Blend(long count) {
  Sheet sheet;
  for (long i = 0; i < count; ++i) {
    // Centers run down the diagonal from 100 to just under 800. 16 circles lie about 62 apart and
    // 256 about 4, so with a radius of 100 each one overlaps more of the others as the count
    // grows.
    const double at = 100 + 700 * double(i) / double(count);
    sheet.Add(unsigned(i)).GetPathList().AddCircle({at - 100, at - 100, at + 100, at + 100});
  }
  return sheet;
}

// As a traced photograph has them: each color is all that is at least as dark.
Sheet Layers(long count) {
  constexpr int kLayers = 16;
  Sheet sheet;
  for (int layer = 0; layer < kLayers; ++layer) {
    CZR_VyrnObject& shape = sheet.Add(unsigned(layer));
    const long columns = std::lround(std::sqrt(count));
    const double apart = kSheet / double(columns);
    // The radius falls from 0.5 of the spacing in the first layer to 0.2 in the last, so every
    // ring lies within the one of the layer before. An argument of 64 makes 16 * 64 = 1,024 rings
    // in 16 shapes.
    for (long i = 0; i < count; ++i)
      AddWavy(shape, Point{double(i % columns) + 0.5, double(i / columns) + 0.5} * apart, apart * (0.5 - 0.02 * layer),
              9);
  }
  return sheet;
}

template <Sheet (*kMake)(long)>
void See(benchmark::State& state) {
  const Sheet sheet = kMake(state.range());
  for (auto _ : state) ZR_FindSeenShapes(sheet.GetShapes(), [](const CZR_VyrnObject&) { return 0; });
}

template <Sheet (*kMake)(long)>
void UnionFloor(benchmark::State& state) {
  const Sheet sheet = kMake(state.range());
  for (auto _ : state) ClipperBridge::ReadUnited({sheet.GetShapes().begin(), sheet.GetShapes().end()});
}

#define MEASURE(name) BENCHMARK(name)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()
// The floor runs at the largest count of each arrangement, to be read against the last row of See.
MEASURE(UnionFloor<Apart>)->Arg(10000);
MEASURE(See<Apart>)->Arg(625)->Arg(2500)->Arg(10000);
MEASURE(UnionFloor<DotsOnGround>)->Arg(10000);
MEASURE(See<DotsOnGround>)->Arg(625)->Arg(2500)->Arg(10000);
MEASURE(UnionFloor<Blend>)->Arg(256);
MEASURE(See<Blend>)->Arg(16)->Arg(64)->Arg(256);
MEASURE(UnionFloor<Layers>)->Arg(64);
MEASURE(See<Layers>)->Arg(4)->Arg(16)->Arg(64);

}  // namespace
