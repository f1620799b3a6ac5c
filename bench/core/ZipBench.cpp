// Packing 200 MB, beside bare zlib at level 8 on the same file. Run alone, it tells how much memory it took.
#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <zlib.h>

#include <fstream>
#include <random>

#include "core/files/ZipArchive.h"

namespace {

// Like a project: numbers, and a picture's letters.
const CZR_Path& Source() {
  // Made once, on the first call, so both benchmarks pack the same file.
  static const CZR_Path path = [] {
    ZR_InitTemporaryFolder();
    const CZR_Path made = CZR_Path().SetInTemporaryFolder("large.vyrp5");
    std::ofstream file(made.GetPath());
    // The default seed gives the same file contents in each run.
    std::mt19937 random;
    for (long size = 0; size < 200'000'000;) {
      std::string line = "<p x=\"" + std::to_string(random()) + "\" d=\"";
      // One of 64 characters, '0' to 'o': six random bits in a byte of eight, so packing can save
      // about a quarter.
      for (int i = 0; i < 400; ++i) line += char('0' + random() % 64);
      file << line << "\"/>\n";
      // The 4 are the quote, slash, bracket and line end written after the line.
      size += std::ssize(line) + 4;
    }
    return made;
  }();
  return path;
}

CZR_Path Target() { return CZR_Path().SetInTemporaryFolder("large.zip"); }

void Pack(benchmark::State& state) {
  const CZR_PathList files{Source()};
  for (auto _ : state) ZR_ZipFiles(files, Target());
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  // Linux gives the peak in kilobytes, for the whole life of the process.
  state.counters["MB"] = double(usage.ru_maxrss) / 1024;
}

void PackFloor(benchmark::State& state) {
  std::ifstream source(Source().GetPath());
  for (auto _ : state) {
    const gzFile packed = gzopen(Target().GetPath().c_str(), "wb8");
    // The last read comes up short and sets the fail state, but gcount still tells how much to
    // pack.
    for (std::array<char, 65536> part; source.read(part.data(), part.size()).gcount() > 0;)
      gzwrite(packed, part.data(), unsigned(source.gcount()));
    gzclose(packed);
  }
  // This removes the source too, which Source would not make again, so this benchmark must run
  // last.
  ZR_DeleteTemporaryFolder();
}

}  // namespace

BENCHMARK(Pack)->Unit(benchmark::kMillisecond)->Iterations(1);
// A single iteration, as the source is opened once and read to its end.
BENCHMARK(PackFloor)->Unit(benchmark::kMillisecond)->Iterations(1);
