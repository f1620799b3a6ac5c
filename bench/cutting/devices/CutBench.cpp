// From a page to a cutter's bytes, beside snprintf of the same commands; and how ordering grows.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <random>

#include "cutting/devices/Devices.h"
#include "cutting/jobs/VyrnCutPathSorter.h"
#include "cutting/models/VyrnCutterList.h"
#include "cutting/models/brands/Brands.h"
#include "document/objects/VyrnObject.h"
#include "tests/cutting/Designs.h"
#include "tests/cutting/StandIns.h"

namespace {

// Measures the way from a page to a cutter's bytes, the filling of the cutter list and the sorting
// of paths. Send builds a page of rings, has a device write it into a Wire in memory, and divides
// the CPU time by that of as many snprintf calls, so the figure depends less on the machine.
// TimeOfOrdering sorts small circles for two counts, and Ordering reports how the time grows
// between them. Seconds is the clock for both.
double Seconds(const std::function<void()>& run) {
  const std::clock_t start = std::clock();
  run();
  return double(std::clock() - start) / CLOCKS_PER_SEC;
}

// Blocks within the heap plus those mapped on their own, so a large allocation counts wherever it
// lands.
std::size_t Allocated() { return mallinfo2().uordblks + mallinfo2().hblkhd; }

// The arguments: how far every other node lies off its circle, in thousandths of an inch, and thousands of nodes.
void Send(benchmark::State& state, const CutterBrand& brand, char end) {
  constexpr int kNodes = 1000;
  const int shapes = int(state.range(1));
  Design design;
  design.document.SetMatSizeUnits({72000, 72000});
  for (int shape = 0; shape < shapes; ++shape) {
    Polyline ring;
    for (int i = 0; i < kNodes; ++i) {
      // An argument of 6 puts the odd nodes at a radius of 1.006 and the even ones at 1; with 0
      // all lie on the circle.
      const double angle = 2 * std::numbers::pi * i / kNodes, radius = 1 + (i % 2) * double(state.range(0)) / 1000;
      // A grid of 32 by 32, 2.1 inches apart: shape 33 is centered at 4.1, 4.1, and shape 1024
      // lies on shape 0 again.
      ring.push_back(Point{2 + shape % 32 * 2.1, 2 + shape / 32 % 32 * 2.1} +
                     Point{std::cos(angle), std::sin(angle)} * radius);
    }
    design.Add({ring});
  }
  CZR_VyrnCutter cutter(brand);
  cutter.GetSettings().SetResolution(1016);
  const auto device = ZR_CreateDevice(cutter);
  Wire wire{Medium::Spool};
  // 256 MB ahead of time, so that growing the buffer enters neither the time nor the memory.
  wire.bytes.reserve(1 << 28);
  std::size_t atOpening = 0;
  // Memory is read at the moment the device opens its connection, so the figure shows what is held
  // by then for the jobs.
  device->SetOpener([&] { return atOpening = Allocated(), wire.Open(); });
  for (auto _ : state) {
    wire.bytes.clear();
    const std::size_t before = Allocated();
    const double own = Seconds([&] {
      CZR_VyrnCutJobList jobs;
      jobs.PrepareFromDocument(design.page);
      jobs.BuildJobs({}, cutter);
      Watcher watcher;
      device->CutJob({design.document, jobs}, watcher);
    });
    // The commands are counted by the byte that ends each: a semicolon for Hpgl, the byte 3 for
    // Gpgl.
    const long commands = std::ranges::count(wire.bytes, end);
    const double floor = Seconds([&] {
      char text[40];
      for (long i = 0; i < commands; ++i)
        benchmark::DoNotOptimize(std::snprintf(text, sizeof text, "PD%ld,%ld;", i % 70000, i % 50000));
    });
    state.counters["times snprintf"] = own / floor;
    state.counters["seconds"] = own;
    state.counters["commands"] = double(commands);
    state.counters["bytes a node"] = double(atOpening - before) / (shapes * kNodes);
  }
}
BENCHMARK_CAPTURE(Send, Hpgl, ZR_PlotterBrands()[0], ';')
    ->ArgsProduct({{0, 6}, {1000}})
    ->Iterations(3)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Send, Gpgl, ZR_ProfessionalBrands()[0], 3)
    ->ArgsProduct({{6}, {1000, 2000}})
    ->Iterations(3)
    ->Unit(benchmark::kMillisecond);

// All that the start does for the brands.
void Catalogue(benchmark::State& state) {
  for (auto _ : state) {
    CZR_VyrnCutterList list;
    AddInstallerBundleCutters(list);
  }
}
BENCHMARK(Catalogue)->Unit(benchmark::kMillisecond);

double TimeOfOrdering(int count) {
  Design design;
  std::mt19937 random(1);
  std::uniform_real_distribution<double> place(0.2, 11.8);
  std::vector<const CZR_VyrnObject*> objects;
  for (int i = 0; i < count; i += 2) {
    const Point center{place(random), place(random)};
    // Two circles around each center, one inside the other, so a count of 10,000 means 5,000
    // centers.
    for (const double radius : {0.01, 0.005}) objects.push_back(&design.AddCircle(center, radius));
  }
  const CZR_VyrnCutter cutter(ZR_PlotterBrands()[0]);
  const auto sort = [&] {
    benchmark::DoNotOptimize(CZR_VyrnCutPathSorter(design.document.GetMat(), cutter).Sort(objects, {}));
  };
  // The shortest of three runs is the one least disturbed by other work.
  return std::min({Seconds(sort), Seconds(sort), Seconds(sort)});
}

void Ordering(benchmark::State& state) {
  for (auto _ : state) {
    const double few = TimeOfOrdering(10000), many = TimeOfOrdering(100000);
    state.counters["seconds for 100,000"] = many;
    // For ten times the paths, about 10 means linear growth and about 100 quadratic.
    state.counters["times 10,000"] = many / few;
  }
}
BENCHMARK(Ordering)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
