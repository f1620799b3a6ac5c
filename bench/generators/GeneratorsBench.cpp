// Stones, patterns, warps and lattices: each figure is followed by its floor, or by a tenth of the work.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include "draw/DrawContext.h"
#include "generators/ObjectOnPath.h"
#include "generators/VyrnLatticeSettings.h"
#include "generators/VyrnLineFill.h"
#include "generators/VyrnPatternFill.h"
#include "generators/stones/Settings.h"
#include "tests/effects/Shapes.h"

namespace {

// Times effects built on a square, a square drawn with a picture pattern, and rings warped along a
// circle. Build and Draw get their settings from the registration lines, so one function serves
// several rows. AddCircles and CairoRepeats do bare work to compare with: filling a path list with
// ellipses, and painting a repeated tile. Shapes and surfaces are made before the loops and so are
// not timed.
CZR_VyrnRhinestoneSettings SmallStones() {
  CZR_VyrnRhinestoneSettings stones;
  stones.m_dStoneSize = 2, stones.m_dSpacing = 0.5, stones.m_bFill = true;
  return stones;
}

CZR_VyrnLineFill Contours() {
  CZR_VyrnLineFill fill;
  fill.kind = LineFillKind::Contours;
  return fill;
}

// On a square of so many inches.
void Build(benchmark::State& state, const GeneratedEffect& effect) {
  // Arg(12) gives a side of 1152 units and Arg(24) one of 2304, which is four times the area to
  // fill.
  const double side = double(state.range(0)) * 96;
  const ObjectPtr square = MakeBox({0, 0, side, side});
  for (auto _ : state) state.counters["paths"] = double(effect.Build(*square)->GetPathCount());
}
BENCHMARK_CAPTURE(Build, stones, SmallStones())->Arg(12)->Arg(24)->Unit(benchmark::kMillisecond);

void AddCircles(benchmark::State& state) {
  for (auto _ : state) {
    CZR_VyrnPathList paths;
    // 59,536 ellipses. The list is made inside the loop, so its growth and its freeing are timed
    // as well.
    for (double i = 0; i < 244 * 244; ++i) paths.AddEllipse({i, 0, i + 8, 8});
  }
}
BENCHMARK(AddCircles)->Unit(benchmark::kMillisecond);

BENCHMARK_CAPTURE(Build, lattice, CZR_VyrnLatticeSettings())->Arg(12)->Arg(24)->Arg(72)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Build, hatching, CZR_VyrnLineFill())->Arg(12)->Arg(24)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Build, contours, Contours())->Arg(12)->Arg(24)->Unit(benchmark::kMillisecond);

constexpr long kSide = 12 * 96;

void Draw(benchmark::State& state, bool hasStones) {
  CZR_DrawContext context;
  context.CreateSurface(kSide, kSide, SurfaceKind::Rgb);
  const ObjectPtr square = MakeBox({0, 0, kSide, kSide});
  square->SetFillType(FillType::Pattern);
  square->SetPatternFill(CZR_VyrnPatternFill::FromPicture(Picture::ForPreview({500, 500, 24}), {.size = {0.1, 0.1}}));
  // The pattern stays in place under the effect, so the two Draw rows differ in the stones alone.
  if (hasStones) square->SetEffect(std::make_shared<CZR_VyrnRhinestoneSettings>(SmallStones()));
  for (auto _ : state) square->Draw(context, DrawFlags::Fill, {});
}
BENCHMARK_CAPTURE(Draw, stones, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Draw, pattern, false)->Unit(benchmark::kMillisecond);

void CairoRepeats(benchmark::State& state) {
  CZR_DrawContext context, tile;
  context.CreateSurface(kSide, kSide, SurfaceKind::Rgb);
  tile.CreateSurface(10, 10, SurfaceKind::Argb);
  tile.FillAll(0x2060C0);
  context.Scale(0.96, 0.96);
  // The scale has to be set before this: cairo ties a source to the user space in force when it is
  // set. So the tile of 10 pixels repeats every 9.6 pixels.
  cairo_set_source_surface(context.GetCairo(), cairo_get_target(tile.GetCairo()), 0, 0);
  cairo_pattern_set_extend(cairo_get_source(context.GetCairo()), CAIRO_EXTEND_REPEAT);
  for (auto _ : state) cairo_paint(context.GetCairo());
}
BENCHMARK(CairoRepeats)->Unit(benchmark::kMillisecond);

void WarpAlongCircle(benchmark::State& state) {
  // The radius grows with the count, which leaves every copy about 50 units of the circle: 30
  // gives a circumference of about 1508, and 300 ten times that.
  const double radius = double(state.range(0)) * 8;
  const ObjectPtr guide = ZR_NewShape(), ring = MakeRing({}, 20);
  guide->GetPathList().AddEllipse({-radius, -radius, radius, radius});
  for (auto _ : state)
    ZR_BuildObjectOnPath(*guide, std::array{ring.get()}, {.count = state.range(0) - 1, .warp = true});
}
BENCHMARK(WarpAlongCircle)->Arg(30)->Arg(300)->Unit(benchmark::kMillisecond);

}  // namespace
