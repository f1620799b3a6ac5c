// What the user waits for in each mode, from the picture to its paths; the floor reads the same pixels once.
#include <benchmark/benchmark.h>

#include <numeric>
#include <random>

#include "tests/trace/Scenes.h"
#include "trace/TraceRun.h"

namespace {

// Soft blobs with grain, like a photo; 4 : 3.
CZR_Image Photo(long width) {
  std::mt19937 random(1);
  return PictureOf(width, width * 3 / 4, [&](Point at) {
    const auto wave = [&](double x, double y) {
      return unsigned(115 + 110 * std::sin(at.x / x + 2 * std::sin(at.y / y))) + unsigned(random() % 16);
    };
    return 0xFF000000 | wave(90, 170) << 16 | wave(130, 70) << 8 | wave(210, 110);
  });
}

void TracePhoto(benchmark::State& state, TraceMode mode) {
  CZR_VyrnTraceSettings settings{.m_nMode = mode};
  TraceRun run(settings);
  run.SetSource({Photo(state.range(0))});
  for (auto _ : state) {
    run.MarkDirty();
    benchmark::DoNotOptimize(run.TraceResult());
  }
}

void TracePhotoFloor(benchmark::State& state) {
  const CZR_Image photo = Photo(4000);
  for (auto _ : state)
    benchmark::DoNotOptimize(std::accumulate(photo.GetPixels().begin(), photo.GetPixels().end(), 0u));
}

void Sizes(benchmark::internal::Benchmark* bench) {
  bench->Arg(1000)->Arg(2000)->Arg(4000)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
}

BENCHMARK(TracePhotoFloor)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TracePhoto, Monochrome, TraceMode::Monochrome)->Apply(Sizes);
BENCHMARK_CAPTURE(TracePhoto, ColorLayers, TraceMode::ColorLayers)->Apply(Sizes);
BENCHMARK_CAPTURE(TracePhoto, Hull, TraceMode::Hull)->Apply(Sizes);

}  // namespace
