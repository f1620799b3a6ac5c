// 100,000 paths drawn through bound procedures, beside Ghostscript and the bare shapes; and a long string.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <malloc.h>
#include <sys/resource.h>

#include "bench/document/Shapes.h"
#include "core/platform/RunProgram.h"
#include "document/objects/VyrnObject.h"
#include "formats/postscript/PostscriptVM.h"
#include "formats/postscript/VyrnObjectImporterPs.h"

namespace {

const std::string& GetProgram() {
  static const std::string text = [] {
    std::string eps =
        "%!PS-Adobe-3.0\n/m {moveto} bind def /l {lineto} bind def /c {curveto} bind def\n"
        "/f {setrgbcolor closepath fill} bind def\n";
    for (int i = 0; i < kShapes; ++i) {
      const ObjectPtr shape = MakeShape(i);
      constexpr const char* kOperators[] = {"m", "l", "l", "l", "", "", "c", "", "", "c"};
      for (int k = 0; const CZR_VyrnPathPoint* node : shape->GetPathList().GetPath(0)->GetPoints()) {
        eps += fmt::format("{:.3f} {:.3f} {} ", node->position.x / 3, node->position.y / 3, kOperators[k++]);
      }
      eps += "0.5 0.25 1 f\n";
    }
    return eps;
  }();
  return text;
}

void Import(benchmark::State& state) {
  state.counters["MB"] = double(GetProgram().size()) / 1e6;
  for (auto _ : state) benchmark::DoNotOptimize(CZR_VyrnObjectImporterPs().ImportData(GetProgram(), {}));
}

void FloorShapes(benchmark::State& state) {
  for (auto _ : state) {
    std::vector<ObjectPtr> shapes;
    for (int i = 0; i < kShapes; ++i) shapes.push_back(MakeShape(i));
  }
}

double GetSecondsOfChildren() {
  rusage usage;
  getrusage(RUSAGE_CHILDREN, &usage);
  return double(usage.ru_utime.tv_sec) + double(usage.ru_utime.tv_usec) / 1e6;
}

void FloorGhostscript(benchmark::State& state) {
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("bench.ps");
  file.WriteWholeFile(GetProgram());
  for (auto _ : state) {
    const double before = GetSecondsOfChildren();
    ZR_RunProgram({"gs", "-q", "-dSAFER", "-dBATCH", "-dNODISPLAY", file.GetPath()}, std::chrono::seconds(120));
    state.SetIterationTime(GetSecondsOfChildren() - before);
  }
}

void StringOf10MB(benchmark::State& state) {
  const std::string program = "(" + std::string(10'000'000, 'a') + ")";
  const auto held = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
  for (auto _ : state) {
    const double before = held();
    postscript::CZR_PostscriptVM vm(program.size());
    vm.RunText(program);
    state.counters["MB"] = (held() - before) / 1e6;
  }
}

}  // namespace

BENCHMARK(Import)->Unit(benchmark::kMillisecond);
BENCHMARK(FloorShapes)->Unit(benchmark::kMillisecond);
BENCHMARK(FloorGhostscript)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(StringOf10MB)->Unit(benchmark::kMillisecond);
