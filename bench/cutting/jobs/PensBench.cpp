// What the Cut window waits for at each change: the jobs for 4,000 shapes that lie on each other, with one pen and
// many.
#include <benchmark/benchmark.h>

#include <random>

#include "cutting/jobs/VyrnCutJobList.h"
#include "cutting/models/brands/Brands.h"
#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnPen.h"
#include "tests/cutting/Designs.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

// Each pen has a preset and a color of its own.
struct Crowd : Design {
  // Draws a pen at random for each of the 4,000 stars, so penCount must be at least 1. The pens
  // are shared between the shapes, not copied.
  explicit Crowd(std::size_t penCount) {
    std::vector<std::pair<PenPtr, CutPresetPtr>> pens;
    for (std::size_t i = 0; i < penCount; ++i) {
      // Greys, 0x101010 apart: the last of 14 pens has 0xD0D0D0. Beyond 16 pens the value would no
      // longer fit 24 bits.
      CZR_VyrnPen pen{.color = CZR_Color(unsigned(i) * 0x101010)};
      const CZR_String name = std::to_string(i);
      pens.emplace_back(std::make_shared<const CZR_VyrnPen>(pen),
                        std::make_shared<Preset>(Preset{.name = name, .type = Preset::Draw}));
    }
    // A fixed seed, so each run gets the same places and pens.
    std::mt19937 random(1);
    std::uniform_real_distribution<double> place(0.5, 11.5);
    for (std::size_t i = 0; i < 4000; ++i) {
      const auto& [pen, preset] = pens[random() % penCount];
      CZR_VyrnObject& shape = Add({Star({place(random), place(random)}, 0.4)});
      shape.SetCutDrawType(CutDrawType::Draw);
      // Color, pen and preset go together, so jobs by pen, by preset or by color have the same
      // groups to find.
      shape.SetFillColor(pen->color);
      shape.SetStrokePen(pen);
      shape.SetStrokeType(StrokeType::Pen);
      shape.SetCutPreset(preset);
    }
    cutter.GetSettings().GetTool(0).DrawThenCut();
  }

  CZR_VyrnCutter cutter{ZR_PlotterBrands()[0]};
};

void Build(benchmark::State& state, bool separatePens, const JobOptions& options) {
  Crowd crowd(std::size_t(state.range()));
  crowd.cutter.GetSettings().separatePens = separatePens;
  std::size_t jobs = 0;
  for (auto _ : state) {
    // A new list each time, so an iteration covers both the preparing and the building but not the
    // making of the crowd.
    CZR_VyrnCutJobList list;
    list.PrepareFromDocument(crowd.page);
    jobs = list.BuildJobs(options, crowd.cutter);
  }
  state.counters["jobs"] = double(jobs);
}

// The options come as variable arguments because two of them are passed on, and each name is run
// with 1 pen and with 14.
#define MEASURE(name, ...) \
  BENCHMARK_CAPTURE(Build, name, __VA_ARGS__)->Arg(1)->Arg(14)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()
MEASURE(Pens, true, JobOptions{});
MEASURE(Presets, false, JobOptions{.byMaterial = true});
MEASURE(Colors, false, JobOptions{.byColor = true});

}  // namespace
