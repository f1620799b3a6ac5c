// Finding the scanning sheet in a photograph of 4000 x 3000, beside one bare warp of it; both on one thread.
#include <benchmark/benchmark.h>

#include <fstream>

#include "printcut/CvImage.h"
#include "printcut/SheetAnalysis.h"
#include "tests/printcut/ScanningSheet.h"

namespace {

// Times ZR_AnalyzeSheet on a generated photograph, with one perspective warp of the same picture
// as the floor. Both rows get the picture from GetPhotograph before their loop; it is made once,
// and OpenCV is held to one thread. Analysis also reports how far memory rose above its level at
// the start.
const CZR_Image& GetPhotograph() {
  cv::setNumThreads(1);
  static const CZR_Image photograph = ScanningSheet{3000}.Photograph();
  return photograph;
}

double ReadKilobytes(std::string_view name) {
  std::ifstream status("/proc/self/status");
  double value = 0;
  // Skips to the word after the name. If the name is not found, the stream has ended and the value
  // stays 0.
  for (std::string word; status >> word && word != name;) continue;
  return status >> value, value;
}

void Analysis(benchmark::State& state) {
  const CZR_Image& photograph = GetPhotograph();
  std::ofstream("/proc/self/clear_refs") << 5;  // the peak counts from here
  const double before = ReadKilobytes("VmRSS:");
  for (auto _ : state) {
    if (!ZR_AnalyzeSheet(photograph)) state.SkipWithError("no sheet");
  }
  state.counters["more memory, in photographs"] =
      (ReadKilobytes("VmHWM:") - before) * 1024 / double(photograph.GetPixels().size());
}

void BareWarp(benchmark::State& state) {
  const cv::Mat source = ZR_AsCvMat(GetPhotograph());
  cv::Mat warped;
  for (auto _ : state)
    cv::warpPerspective(source, warped, cv::Matx33d(1, 0.02, 0, -0.02, 1, 0, 1e-6, 1e-6, 1), source.size());
}

}  // namespace

BENCHMARK(Analysis)->Unit(benchmark::kMillisecond);
BENCHMARK(BareWarp)->Unit(benchmark::kMillisecond);
