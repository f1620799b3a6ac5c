// Warps of 200 circles of an inch: each figure is followed by its floor.
#include <benchmark/benchmark.h>

#include "document/objects/VyrnObject.h"
#include "effects/Arch.h"
#include "effects/BridgeWarp.h"
#include "effects/Bulge.h"
#include "effects/VyrnFx.h"
#include "effects/Warps.h"
#include "effects/Wrapper.h"
#include "tests/effects/Shapes.h"

namespace {

void AddCircles(EffectPage& page, int count, double size) {
  const int row = int(std::sqrt(count * 2.));
  for (int i = 0; i < count; ++i) {
    ObjectPtr circle = ZR_NewShape();
    const double x = i % row * size, y = i / row * size;
    circle->GetPathList().AddEllipse({x, y, x + size, y + size});
    page.Get().AddObject(std::move(circle));
  }
  page.Get().SelectAll();
}

struct Identity {};
Warp ZR_MakeWarp(Identity, const CZR_DoubleRect&) {
  return {.map = [](Point at) { return at; }};
}

template <class Settings>
void Preview(benchmark::State& state, Settings settings) {
  EffectPage page;
  AddCircles(page, 200, 96);
  CZR_VyrnFx fx(page.GetSelected());
  for (auto _ : state) {
    if (fx.Compute(ZR_MakeWarp(settings, fx.GetSourceBounds())) != Fx::Fault::None) state.SkipWithError("refused");
    benchmark::DoNotOptimize(fx.CreateResultGroup());
  }
}

void Confirm(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto page = std::make_unique<EffectPage>();
    AddCircles(*page, int(state.range(0)), double(state.range(1)));
    CZR_VyrnFx fx(page->GetSelected());
    state.ResumeTiming();
    fx.Compute(ZR_MakeWarp(CZR_VyrnFxWaveSettings{}, fx.GetSourceBounds()));
    fx.RefitResults();
    page->Get().GetSelection().Clear();
    fx.Apply();
    state.PauseTiming();
    page.reset();
    state.ResumeTiming();
  }
}

void SmoothingAlone(benchmark::State& state) {
  EffectPage page;
  AddCircles(page, 200, 96);
  CZR_VyrnFx fx(page.GetSelected());
  fx.Compute(ZR_MakeWarp(CZR_VyrnFxWaveSettings{}, fx.GetSourceBounds()));
  for (auto _ : state) {
    state.PauseTiming();
    const ObjectPtr lines = fx.CreateResultGroup();
    state.ResumeTiming();
    for (const ObjectPtr& shape : lines->GetChildren()) shape->GetPathList().SmoothPaths();
  }
}

}  // namespace

BENCHMARK_CAPTURE(Preview, arch, CZR_VyrnFxArchSettings{20, 20});
BENCHMARK_CAPTURE(Preview, barrel, CZR_VyrnFxBarrelDistortionSettings{});
BENCHMARK_CAPTURE(Preview, bridge, CZR_VyrnFxBridgeWarpSettings{1, 1, 20, 10});
BENCHMARK_CAPTURE(Preview, bulge, CZR_VyrnFxBulgeSettings{{{1}, {1}}, {{1}, {1}}});
BENCHMARK_CAPTURE(Preview, can, CZR_VyrnFxTunaCanSettings{-10, 22});
BENCHMARK_CAPTURE(Preview, crawl, CZR_VyrnFxTitleCrawlSettings{-45, 20});
BENCHMARK_CAPTURE(Preview, edge, CZR_VyrnFxRandomEdgeSettings{});
BENCHMARK_CAPTURE(Preview, sphere, CZR_VyrnFxSphericalMapSettings{});
BENCHMARK_CAPTURE(Preview, turn, CZR_VyrnFx3dRotateSettings{20, 20, 20, 30});
BENCHMARK_CAPTURE(Preview, wave, CZR_VyrnFxWaveSettings{});
BENCHMARK_CAPTURE(Preview, wrapper, CZR_VyrnFxWrapperSettings{8, 7, 12});
BENCHMARK_CAPTURE(Preview, floor, Identity{});
// By the time of all threads.
BENCHMARK(Confirm)->Args({200, 96})->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(SmoothingAlone)->Unit(benchmark::kMillisecond);
BENCHMARK(Confirm)->Args({20'000, 3})->Args({2000, 3})->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
