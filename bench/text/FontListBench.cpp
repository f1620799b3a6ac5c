// The list of 500 fonts, beside reading their file names alone.
#include <benchmark/benchmark.h>
#include <fontconfig/fontconfig.h>

#include <filesystem>

#include "text/VyrnFontList.h"

namespace {

// As many as 500 copies of the fonts that are installed, so that fontconfig has to know them like any others.
class Folder {
 public:
  Folder() : m_path(std::filesystem::temp_directory_path() / "zandrel-bench-fonts") {
    std::filesystem::remove_all(m_path);
    std::filesystem::create_directory(m_path);
    const std::vector<FontFile> installed = ZR_FindSystemFonts();
    for (int i = 0; i < 500 && !installed.empty(); ++i)
      std::filesystem::copy(installed[std::size_t(i) % installed.size()].path.GetPath().c_str(),
                            m_path / (std::to_string(i) + ".ttf"));
  }
  ~Folder() {
    FcDirCacheUnlink(reinterpret_cast<const FcChar8*>(m_path.c_str()), nullptr);
    std::filesystem::remove_all(m_path);
  }
  CZR_Path GetPath() const { return CZR_Path(m_path.native()); }

 private:
  std::filesystem::path m_path;
};

void FileNames(benchmark::State& state) {
  const Folder folder;
  for (auto _ : state) benchmark::DoNotOptimize(folder.GetPath().GetChildPaths());
}

void FontList(benchmark::State& state) {
  const Folder folder;
  std::vector<CZR_String> favorites;
  CZR_VyrnFontList fonts(favorites);
  fonts.Load({folder.GetPath()});  // fontconfig reads new files once
  for (auto _ : state) fonts.Load({folder.GetPath()});
}

void FontListOfNewFiles(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    const Folder folder;
    std::vector<CZR_String> favorites;
    CZR_VyrnFontList fonts(favorites);
    state.ResumeTiming();
    fonts.Load({folder.GetPath()});
  }
}

}  // namespace

BENCHMARK(FileNames)->Unit(benchmark::kMillisecond);
BENCHMARK(FontList)->Unit(benchmark::kMillisecond);
BENCHMARK(FontListOfNewFiles)->Unit(benchmark::kMillisecond)->Iterations(3);
