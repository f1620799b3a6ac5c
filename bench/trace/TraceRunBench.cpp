// What the user waits for in each mode, from the picture to its paths; the floor reads the same pixels once.
#include <benchmark/benchmark.h>

#include <numeric>
#include <random>

#include "document/objects/VyrnObject.h"
#include "tests/trace/Scenes.h"
#include "tests/trace/core/Pictures.h"
#include "trace/TraceRun.h"

namespace {

// Soft blobs with grain, like a photo; 4 : 3.
CZR_Image Photo(long width) {
  // A fixed seed, so that the grain is the same in every run of the program.
  std::mt19937 random(1);
  return PictureOf(width, width * 3 / 4, [&](Point at) {
    const auto wave = [&](double x, double y) {
      // The wave lies between 5 and 225 and the grain adds at most 15. The sum of at most 240 fits
      // into eight bits, so no channel spills into the next when they are shifted together.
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
    // The source stays the same in all rounds, so the run has to be told to do its work again.
    run.MarkDirty();
    benchmark::DoNotOptimize(run.TraceResult());
  }
}

// Runs at the largest width only, 4000 x 3000 pixels. The sum may wrap around, which does no harm:
// it is there so that the pixels are really read.
void TracePhotoFloor(benchmark::State& state) {
  const CZR_Image photo = Photo(4000);
  for (auto _ : state)
    benchmark::DoNotOptimize(std::accumulate(photo.GetPixels().begin(), photo.GetPixels().end(), 0u));
}

// Letters and discs, black on white, from the file to their paths.
void TraceLineArt(benchmark::State& state) {
  const BitPlane ink = DiscsAndLetters(state.range(0), state.range(0));
  CZR_Image picture(ink.GetWidth(), ink.GetHeight(), 24);
  for (long y = 0; y < picture.GetHeight(); ++y)
    for (long x = 0; x < picture.GetWidth(); ++x)
      std::fill_n(picture.GetPixelAddress(x, y), 3, ink.IsInk(x, y) ? 0 : 255);
  const CZR_Path file = SavedAs("art.png", std::move(picture));
  for (auto _ : state) {
    // Settings, run and loading are all inside the loop, so decoding the file counts here.
    // TracePhoto sets its source before the loop and times the tracing alone.
    CZR_VyrnTraceSettings settings;
    TraceRun run(settings);
    run.SetSource(*TraceSource::FromFile(file));
    benchmark::DoNotOptimize(run.TraceResult());
  }
}

// The number is the width of a photo, whose height is three quarters of it, but both sides of the
// line art. So 4000 means 12 million pixels in one and 16 million in the other.
void Sizes(benchmark::internal::Benchmark* bench) {
  bench->Arg(1000)->Arg(2000)->Arg(4000)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
}

BENCHMARK(TracePhotoFloor)->Unit(benchmark::kMillisecond);
BENCHMARK(TraceLineArt)->Apply(Sizes);
BENCHMARK_CAPTURE(TracePhoto, Monochrome, TraceMode::Monochrome)->Apply(Sizes);
BENCHMARK_CAPTURE(TracePhoto, ColorLayers, TraceMode::ColorLayers)->Apply(Sizes);
BENCHMARK_CAPTURE(TracePhoto, Hull, TraceMode::Hull)->Apply(Sizes);

}  // namespace
