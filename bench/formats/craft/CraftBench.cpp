// A DXF of shuffled lines beside splitting it and converting its numbers; a DST beside putting its points into a list.
#include <benchmark/benchmark.h>

#include <charconv>
#include <numbers>
#include <random>

#include "document/objects/VyrnObject.h"
#include "formats/craft/dxf/VyrnObjectImporterDxf.h"
#include "formats/craft/embroidery/Stitches.h"

namespace {

// Rings of 20 lines each.
std::string MakeDxf(long count) {
  std::vector<std::string> lines;
  for (long i = 0; i < count; ++i) {
    const auto corner = [i](long k) {
      const double angle = double(k) * std::numbers::pi / 10;
      return Point{double(i / 20 % 150), double(i / 20 / 150)} + Point{std::cos(angle), std::sin(angle)} * 0.4;
    };
    const Point from = corner(i), to = corner(i + 1);
    lines.push_back(ZR_FormatText("  0\nLINE\n  8\n0\n 10\n%f\n 20\n%f\n 30\n0.0\n 11\n%f\n 21\n%f\n 31\n0.0\n", from.x,
                                  from.y, to.x, to.y));
  }
  std::ranges::shuffle(lines, std::mt19937());
  std::string file = "0\nSECTION\n2\nENTITIES\n";
  for (const std::string& line : lines) file += line;
  return file + "0\nENDSEC\n0\nEOF\n";
}

void Dxf(benchmark::State& state) {
  const std::string file = MakeDxf(state.range());
  for (auto _ : state)
    state.counters["shapes"] = double(CZR_VyrnObjectImporterDxf().ImportData(file)->GetChildren().size());
}

void FloorNumbers(benchmark::State& state) {
  const std::string file = MakeDxf(state.range());
  for (auto _ : state) {
    for (std::size_t at = 0, end = 0; (end = file.find('\n', at)) != file.npos; at = end + 1) {
      const std::string_view line = ZR_Trim(std::string_view(file).substr(at, end - at));
      double number = 0;
      std::from_chars(line.begin(), line.end(), number);
      benchmark::DoNotOptimize(number);
    }
  }
}

constexpr int kStitches = 1'000'000;

void Dst(benchmark::State& state) {
  std::string file(512, ' ');
  for (int i = 0; i < kStitches; ++i) file += {char(i % 1000 == 0 ? 0x80 : i % 2 + 1), char(i % 2 ? 4 : 8), 3};
  const auto dst = std::ranges::find(ZR_EmbroideryFormats(), "dst", &EmbroideryFormat::ending);
  CZR_VyrnObjectImporterDxf anyImporter;
  for (auto _ : state) benchmark::DoNotOptimize(ZR_ReadEmbroidery(*dst, file, anyImporter));
}

void FloorPoints(benchmark::State& state) {
  for (auto _ : state) {
    CZR_VyrnPathList paths;
    for (int i = 0; i < kStitches; ++i) paths.LineTo(i % 2, i / 1000);
    paths.EndPath(PathEnd::Open);
  }
}

}  // namespace

BENCHMARK(Dxf)->Arg(100'000)->Arg(400'000)->Unit(benchmark::kMillisecond);
BENCHMARK(FloorNumbers)->Arg(100'000)->Unit(benchmark::kMillisecond);
BENCHMARK(Dst)->Unit(benchmark::kMillisecond);
BENCHMARK(FloorPoints)->Unit(benchmark::kMillisecond);
