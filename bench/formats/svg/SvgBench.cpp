// 100,000 paths in 20 MB: read, written, and prepared for output, each beside the bare work.
#include <benchmark/benchmark.h>
#include <expat.h>
#include <fmt/format.h>
#include <malloc.h>

#include <fstream>

#include "bench/document/Shapes.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "formats/svg/VyrnObjectExporterSvg.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "output/VyrnOutputPrep.h"

namespace {

ObjectPtr MakeShapes(long count) {
  std::vector<ObjectPtr> shapes;
  for (int i = 0; i < count; ++i) shapes.push_back(MakeShape(i));
  auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  folder->AddChildren(std::move(shapes));
  return folder;
}

struct Drawing {
  explicit Drawing(long count = kShapes) { page.AddObject(MakeShapes(count))->SetPosition(0.0123, 0.0456); }
  bool Export() {
    CZR_VyrnExportOptions options;
    return bool(CZR_VyrnObjectExporterSvg().Export(page, file, options));
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("bench.svg");
};

const std::string& Text() {
  static const std::string text = [] {
    std::string svg = "<svg xmlns='http://www.w3.org/2000/svg'>";
    for (int i = 0; i < kShapes; ++i) {
      svg += "<path style='fill:#888888;stroke:#000000' d='";
      const ObjectPtr shape = MakeShape(i);
      for (int k = 0; const CZR_VyrnPathPoint* node : shape->GetPathList().GetPath(0)->GetPoints()) {
        svg += fmt::format("{}{:.2f} {:.2f}", "MLLLC  C  "[k++], node -> position.x + 0.37, node->position.y + 0.11);
      }
      svg += "'/>\n";
    }
    return svg + "</svg>";
  }();
  return text;
}

double ReadMegabytes(std::string_view field) {
  std::ifstream status("/proc/self/status");
  std::string word;
  while (status >> word && word != field) continue;
  double kilobytes = 0;
  status >> kilobytes;
  return kilobytes / 1024;
}

// First, while the peak of the process is still its own.
void BM_ImportMemory(benchmark::State& state) {
  const std::string& text = Text();
  const double before = ReadMegabytes("VmRSS:");
  ObjectPtr root;
  for (auto _ : state) root = CZR_VyrnObjectImporterSvg().ImportData(text, ImportFlags::None);
  malloc_trim(0);
  state.counters["file MB"] = double(text.size()) / (1 << 20);
  state.counters["objects MB"] = ReadMegabytes("VmRSS:") - before;
  state.counters["peak MB"] = ReadMegabytes("VmHWM:") - before + state.counters["file MB"];
}
BENCHMARK(BM_ImportMemory)->Unit(benchmark::kMillisecond)->Iterations(1);

void BM_Floor_ExpatAndShapes(benchmark::State& state) {
  for (auto _ : state) {
    XML_Parser parser = XML_ParserCreate(nullptr);
    XML_SetStartElementHandler(parser, [](void*, const char*, const char**) {});
    XML_Parse(parser, Text().data(), int(Text().size()), XML_TRUE);
    XML_ParserFree(parser);
    benchmark::DoNotOptimize(MakeShapes(kShapes));
  }
}
BENCHMARK(BM_Floor_ExpatAndShapes)->Unit(benchmark::kMillisecond)->MinTime(2);

void BM_Import(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(CZR_VyrnObjectImporterSvg().ImportData(Text(), ImportFlags::None));
}
BENCHMARK(BM_Import)->Unit(benchmark::kMillisecond)->MinTime(2);

void BM_Floor_PrintNumbers(benchmark::State& state) {
  Drawing drawing;
  std::vector<Point> points;
  drawing.page.GetRoot().Walk([&points](const CZR_VyrnObject& object) {
    for (const auto& path : object.GetPathList().GetPaths()) {
      for (const CZR_VyrnPathPoint* node : path->GetPoints()) points.push_back(node->position * 0.75);
    }
  });
  for (auto _ : state) {
    fmt::memory_buffer text;
    for (const Point& at : points) fmt::format_to(fmt::appender(text), "{:g} {:g} ", at.x, at.y);
    benchmark::DoNotOptimize(text.data());
  }
}
BENCHMARK(BM_Floor_PrintNumbers)->Unit(benchmark::kMillisecond)->MinTime(1);

void BM_Export(benchmark::State& state) {
  Drawing drawing;
  for (auto _ : state) benchmark::DoNotOptimize(drawing.Export());
  drawing.file.DeleteFile();
}
BENCHMARK(BM_Export)->Unit(benchmark::kMillisecond)->MinTime(1);

// The second argument marks all for welding; none of them meet.
void BM_OutputPass(benchmark::State& state) {
  Drawing drawing(state.range(0));
  drawing.page.GetRoot().GetChild(0)->SetWeld(state.range(1) != 0);
  for (auto _ : state) {
    CZR_VyrnOutputPrep prep;
    prep.AddCuttableObjects(&drawing.page);
    prep.Process({.area = {-1, -1, 200, 200}});
    std::vector<CZR_VyrnObject*> out;
    prep.CollectPaths(out);
  }
}
BENCHMARK(BM_OutputPass)->Unit(benchmark::kMillisecond)->ArgsProduct({{25'000, 50'000, kShapes}, {0, 1}});

}  // namespace
