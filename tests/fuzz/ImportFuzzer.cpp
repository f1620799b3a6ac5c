// libFuzzer's way into the row of the importers' table that ZR_FUZZ_ENDING names. What comes in is drawn, too.
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <fstream>

#include "core/threads/Job.h"
#include "draw/DrawContext.h"
#include "formats/base/Formats.h"
#include "project/FileFormats.h"

namespace {

// A user who gives up soon: an importer that does not look at Cancel runs into the fuzzer's time limit.
class Impatient : public CZR_VyrnProgress {
  void SetStatus(std::string_view) override {}
  void SetProgress(long, long) override {}
  bool IsCancelled() const override { return std::chrono::steady_clock::now() > m_end; }

  std::chrono::steady_clock::time_point m_end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
};

CZR_Path g_file;

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  ZR_AddFileFormats();
  g_file = CZR_Path(ZR_FormatText("%s/input%d.%s", std::getenv("HOME"), getpid(), std::getenv("ZR_FUZZ_ENDING")));
  if (ZR_FindImporter(g_file)) return 0;
  std::fputs("There are importers for:", stderr);
  for (const auto& [ending, row] : ZR_Importers()) std::fprintf(stderr, " %s", ending.c_str());
  std::fputs("\n", stderr);
  std::_Exit(2);
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  std::ofstream(g_file.GetPath(), std::ios::binary).write(reinterpret_cast<const char*>(data), std::streamsize(size));
  Impatient user;
  const std::unique_ptr<CZR_VyrnObjectImporter> importer = ZR_FindImporter(g_file)->make();
  importer->m_progress = &user;
  const ObjectPtr object = importer->Import(g_file, ImportFlags::None);
  CZR_DrawContext thumbnail;
  if (object && thumbnail.CreateSurface(32, 32, SurfaceKind::Argb))
    object->DrawFitted(thumbnail, {0, 0, 32, 32}, DrawFlags::Fill | DrawFlags::Members, {});
  return 0;
}
