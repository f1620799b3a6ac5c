// From a page to an ".engrave" file: a photograph, many small shapes, and the largest raster.
#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include "cutting/models/brands/Brands.h"
#include "document/objects/ObjectShaping.h"
#include "engrave/LaserPlan.h"
#include "engrave/VyrnDeviceKovEngraver.h"
#include "raster/VyrnObjectImage.h"
#include "tests/cutting/Designs.h"
#include "tests/cutting/StandIns.h"

namespace {

double Seconds(const std::function<void()>& run) {  // of the processor, with the programs that it has run
  const auto used = [] {
    double all = 0;
    for (const auto who : {RUSAGE_SELF, RUSAGE_CHILDREN}) {
      rusage usage;
      getrusage(who, &usage);
      for (const timeval& time : {usage.ru_utime, usage.ru_stime})
        all += double(time.tv_sec) + double(time.tv_usec) / 1e6;
    }
    return all;
  };
  const double before = used();
  run();
  return used() - before;
}

CZR_Path Scratch(std::string_view name) { return ZR_InitTemporaryFolder(), CZR_Path().SetInTemporaryFolder(name); }

void Fill(CZR_VyrnObject& object) {
  object.SetFillColor(CZR_Color(0x606060u));
  object.SetFillType(FillType::Color);
  object.SetStrokeType(StrokeType::None);
}

double Engrave(Design& design, const CZR_VyrnEngravePreset& preset) {
  CZR_VyrnCutter cutter(ZR_EngraverBrands()[0]);
  return Seconds([&] {
    CZR_VyrnCutJobList jobs;
    jobs.PrepareFromDocument(design.page);
    jobs.BuildJobs({}, cutter);
    ZR_SetLaserPreset(jobs.plan, cutter, design.document.GetMat(), {{}, preset});
    Watcher watcher;
    if (!CZR_VyrnDeviceKovEngraver(cutter).CutJob({design.document, jobs, 0, Scratch("job")}, watcher)) std::abort();
  });
}

void Photograph(benchmark::State& state) {
  constexpr long kSide = 3000, kPixels = 12 * 508;
  CZR_Image photo(kSide, kSide, 24);
  for (long i = 0; i < kSide * kSide; ++i) {
    std::fill_n(photo.GetPixelAddress(i, 0), 3, 128 + 120 * std::sin(i % kSide / 70.) * std::cos(i / kSide / 110.));
  }
  Design design;
  auto image = std::make_unique<CZR_VyrnObjectImage>();
  image->SetImage(photo);
  ZR_SetSize(*design.page.AddObject(std::move(image)), 12, 12);
  for (auto _ : state) {
    state.counters["own"] = Engrave(design, {.resolutionIndex = 4, .halftone = Halftone::Diffusion});
    CZR_DrawContext context;
    const double drawing = Seconds([&] {
      context.CreateSurface(kPixels, kPixels, SurfaceKind::Argb);
      context.DrawImage(photo, context.GetRect());
    });
    std::string pgm = ZR_FormatText("P5 %d %d 255\n", kPixels, kPixels);
    for (long i = 0; i < kPixels * kPixels; ++i) pgm += char(context.GetPixelData()[4 * i]);
    Scratch("photo.pgm").WriteWholeFile(pgm);
    const std::string command = "pamditherbw -fs '" + Scratch("photo.pgm").GetPath() + "' > /dev/null";
    state.counters["floor"] = drawing + Seconds([&] { state.counters["status"] = std::system(command.c_str()); });
  }
}

void SkippingWhite(benchmark::State& state) {
  Design design;
  for (int i = 0; i < 2000; ++i) Fill(design.AddCircle({0.3 + i % 45 * 0.25, 0.3 + i / 45 * 0.25}, 0.08));
  for (auto _ : state) {
    state.counters["own"] = Engrave(design, {.resolutionIndex = 4, .noSkipWhite = false});
    state.counters["floor"] = Engrave(design, {.resolutionIndex = 4});
  }
}

void WholeBed(benchmark::State& state) {  // by itself, or the memory is that of the others
  Design design;
  design.document.SetMatSizeUnits({24016, 40000});
  Fill(design.Add({{{0, 0}, {40, 0}, {40, 24}, {0, 24}}}));
  for (auto _ : state) state.counters["own"] = Engrave(design, {.resolutionIndex = 7, .bottomUp = true});
  rusage usage;
  getrusage(RUSAGE_SELF, &usage);
  state.counters["MB"] = double(usage.ru_maxrss) / 1024;
}

}  // namespace

BENCHMARK(WholeBed)->Iterations(1);
BENCHMARK(Photograph)->Iterations(1);
BENCHMARK(SkippingWhite)->Iterations(1);
