// 100,000 shapes of 10 nodes each, saved and opened; the floors are the bare library writing and parsing the same file.
#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <malloc.h>

#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectShape.h"
#include "project/ProjectFile.h"

namespace {

constexpr int kShapes = 100'000;

std::unique_ptr<CZR_VyrnDocument> MakeDocument() {
  auto document = std::make_unique<CZR_VyrnDocument>();
  CZR_VyrnPage& page = document->AddPage(std::make_unique<CZR_VyrnPage>(*document));
  for (int i = 0; i < kShapes; ++i) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    // The second division drops its remainder on purpose of the grid: shape 401 is in column 1 of
    // row 1, at (2.7, 4.3).
    const double x = i % 400 * 2.7, y = i / 400 * 4.3;
    // This is node 0, so the loop below starts at 1 and makes the other nine.
    shape->GetPathList().MoveTo(PathEnd::Open, x, y);
    for (int node = 1; node < 10; ++node) shape->GetPathList().LineTo(x + node * 0.37, y + node * node * 0.0431);
    shape->GetPathList().EndPath(PathEnd::Open);
    page.GetRoot().AddChild(std::move(shape));
  }
  return document;
}

// The file is made at the first call, and later calls return the same path. So it does not matter
// which of the benchmarks runs first, or whether some are filtered out.
const CZR_Path& File() {
  static const CZR_Path path = [] {
    // New memory costs more than the work: all runs use what this one leaves behind.
    mallopt(M_TRIM_THRESHOLD, 2'000'000'000);
    mallopt(M_MMAP_THRESHOLD, 2'000'000'000);
    ZR_InitTemporaryFolder();
    const CZR_Path file = CZR_Path().SetInTemporaryFolder("bench.vyrp5");
    // Writing and then reading once takes the heap through both kinds of work before anything is
    // timed.
    CZR_VyrnVyrpWriter().Write(file, *MakeDocument());
    CZR_VyrnDocument document;
    CZR_VyrnVyrpReader().Read(file, document);
    return file;
  }();
  return path;
}

xmlDoc* Parse() { return xmlReadFile(File().GetPath().c_str(), nullptr, XML_PARSE_HUGE | XML_PARSE_COMPACT); }

void BM_Floor_BareLibraryWrites(benchmark::State& state) {
  const CZR_Path target = CZR_Path().SetInTemporaryFolder("floor.vyrp5");
  xmlDoc* document = Parse();
  // The tree is parsed once, before the loop, so only the writing is timed. It goes to a file of
  // its own, since the other benchmarks still need the one from File().
  for (auto _ : state) benchmark::DoNotOptimize(xmlSaveFile(target.GetPath().c_str(), document));
  xmlFreeDoc(document);
}

void BM_Save(benchmark::State& state) {
  // File() makes the temporary folder and fills the heap before the timing. The name is replaced
  // in a copy of its path, so the shared one stays as it is.
  const CZR_Path target = CZR_Path(File()).ReplaceFilename("saved.vyrp5");
  const auto document = MakeDocument();
  for (auto _ : state) benchmark::DoNotOptimize(CZR_VyrnVyrpWriter().Write(target, *document));
}

void BM_Floor_BareLibraryParses(benchmark::State& state) {
  for (auto _ : state) xmlFreeDoc(Parse());
}

void BM_Open(benchmark::State& state) {
  // Without this call the first timed round could include making the document and writing its
  // file.
  File();
  for (auto _ : state) {
    CZR_VyrnDocument document;
    benchmark::DoNotOptimize(CZR_VyrnVyrpReader().Read(File(), document));
  }
}

BENCHMARK(BM_Floor_BareLibraryWrites)->Unit(benchmark::kMillisecond)->MinTime(3);
BENCHMARK(BM_Save)->Unit(benchmark::kMillisecond)->MinTime(3);
BENCHMARK(BM_Floor_BareLibraryParses)->Unit(benchmark::kMillisecond)->MinTime(3);
BENCHMARK(BM_Open)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
