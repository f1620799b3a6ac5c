// libFuzzer's way into the row of the importers' table that ZR_FUZZ_ENDING names; or into the reader of projects, by
// one of their endings, or into those of the binary stream, by "objects". What comes in is drawn, too.
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <fstream>

#include "core/threads/Job.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "formats/base/Formats.h"
#include "project/FileFormats.h"
#include "project/ProjectFile.h"
#include "project/binary/ObjectStream.h"

namespace {

// A user who gives up soon: an importer that does not look at Cancel runs into the fuzzer's time limit.
class Impatient : public CZR_VyrnProgress {
  void SetStatus(std::string_view) override {}
  void SetProgress(long, long) override {}
  bool IsCancelled() const override { return std::chrono::steady_clock::now() > m_end; }

  std::chrono::steady_clock::time_point m_end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
};

CZR_Path g_file;

bool IsProject() { return g_file.GetExtension().starts_with("vyrp"); }
bool IsStream() { return g_file.GetExtension() == "objects"; }

void Draw(const CZR_VyrnObject* object) {
  CZR_DrawContext thumbnail;
  if (object && thumbnail.CreateSurface(32, 32, SurfaceKind::Argb))
    ZR_DrawFitted(*object, thumbnail, {0, 0, 32, 32}, DrawFlags::Fill | DrawFlags::Members, {});
}

void ReadStream(std::string_view bytes) {
  CZR_BitReaderLittleEndian group(bytes), image(bytes), legacy(bytes), plain(bytes);
  Draw(ZR_ReadBinary(group, 0, ObjectKind::Group).get());
  Draw(ZR_ReadBinary(image, 0, ObjectKind::Image).get());
  Draw(ZR_ReadBinaryV1(legacy, 0).get());
  Draw(ZR_ReadPlainShapeRecord(plain).get());
}

// The preview is shown before anybody opens the project.
void ReadProject() {
  CZR_ImagePng preview;
  CZR_VyrnVyrp::ReadPreview(g_file, preview);
  CZR_VyrnDocument document;
  if (CZR_VyrnVyrpReader().Read(g_file, document)) Draw(&document.GetPage(0)->GetRoot());
}

void Import() {
  Impatient user;
  const std::unique_ptr<CZR_VyrnObjectImporter> importer = ZR_FindImporter(g_file)->make();
  importer->m_progress = &user;
  Draw(importer->Import(g_file, ImportFlags::None).get());
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  ZR_AddFileFormats();
  g_file = CZR_Path(ZR_FormatText("%s/input%d.%s", std::getenv("HOME"), getpid(), std::getenv("ZR_FUZZ_ENDING")));
  if (ZR_FindImporter(g_file) || IsProject() || IsStream()) return 0;
  std::fputs("There are importers for:", stderr);
  for (const auto& [ending, row] : ZR_Importers()) std::fprintf(stderr, " %s", ending.c_str());
  std::fputs("\n", stderr);
  std::_Exit(2);
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view bytes(reinterpret_cast<const char*>(data), size);
  if (IsStream()) return ReadStream(bytes), 0;
  std::remove(g_file.GetPath().c_str());  // writing over a file waits for the disk
  std::ofstream(g_file.GetPath(), std::ios::binary) << bytes;
  IsProject() ? ReadProject() : Import();
  return 0;
}
