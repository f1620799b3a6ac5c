// Tracing beside its floor, cairo filling the result; and what a point of a boundary costs, in artwork and in noise.
#include <benchmark/benchmark.h>

#include "tests/trace/core/Pictures.h"
#include "trace/core/Boundaries.h"

namespace {

void Measure(benchmark::State& state, const BitPlane& ink) {
  for (auto _ : state) {
    // New paths for each round, so that results do not pile up.
    CZR_VyrnPathList paths;
    ZR_Trace(ink, paths);
  }
  const auto boundaries = ZR_FindBoundaries(ink, {}, nullptr);
  double points = 0;
  for (const Boundary& boundary : *boundaries) points += boundary.points.size();
  // The points of one round are multiplied by the rounds and divided by the time, then turned over
  // into time per point. A round of 0.5 seconds with 1,000,000 points gives 0.5 microseconds.
  state.counters["a point"] = {points, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert};
}

void TraceArtwork(benchmark::State& state) { Measure(state, DiscsAndLetters(state.range(0), state.range(0))); }
void TraceNoise(benchmark::State& state) { Measure(state, Noise(2000, 2000)); }

void TraceArtworkFloor(benchmark::State& state) {
  CZR_VyrnPathList paths;
  // Traced once before the loop, so the floor is the filling alone, on a surface as large as the
  // picture.
  ZR_Trace(DiscsAndLetters(4000, 4000), paths);
  CZR_DrawContext context;
  context.CreateSurface(4000, 4000, SurfaceKind::Mask);
  for (auto _ : state) FillPaths(context, paths);
}

BENCHMARK(TraceArtworkFloor)->Unit(benchmark::kMillisecond);
BENCHMARK(TraceArtwork)->Arg(4000)->Arg(8000)->Unit(benchmark::kMillisecond);
BENCHMARK(TraceNoise)->Unit(benchmark::kMillisecond);

}  // namespace
