#include "app/documents/FilePreviews.h"

#include <filesystem>

#include "app/welcome/ProjectThumbs.h"
#include "core/FileTypes.h"
#include "core/files/WaitForFile.h"
#include "core/threads/Job.h"
#include "draw/DrawContext.h"
#include "formats/base/Formats.h"
#include "library/VyrnFileEntry.h"
#include "workspace/LargeWork.h"

namespace {

// A reading is cancelled as soon as the next one begins.
class Reading : public CZR_VyrnProgress {
 public:
  explicit Reading(std::shared_ptr<std::atomic<int>> asked) : m_asked(std::move(asked)), m_number(++*m_asked) {}
  void SetStatus(std::string_view) override {}
  void SetProgress(long, long) override {}
  bool IsCancelled() const override { return *m_asked != m_number; }

 private:
  std::shared_ptr<std::atomic<int>> m_asked;
  int m_number;
};

ObjectPtr ReadDrawing(const CZR_Path& file, CZR_VyrnProgress& progress) {
  // Bytes; a preview of a larger file would take long, and nobody has asked for it yet.
  constexpr std::uintmax_t kLargest = 30 << 20;
  std::error_code error;
  if (!ZR_IsPlainFile(file)) return nullptr;
  if (std::filesystem::file_size(file.GetPath().c_str(), error) > kLargest) return nullptr;
  const Importer* const row = ZR_FindImporter(file);
  if (!row || row->onlyAdvises) return nullptr;
  ObjectPtr object;
  ZR_WorkUntilCancelled(progress, [&] {
    const std::unique_ptr<CZR_VyrnObjectImporter> importer = row->make();
    importer->m_progress = &progress;
    const bool hasPages = importer->GetPageCount(file) > 1;
    object =
        hasPages ? importer->ImportPage(file, 0, ImportFlags::Preview) : importer->Import(file, ImportFlags::Preview);
    return true;
  });
  return object;
}

CZR_Image Draw(const CZR_VyrnObject& object, long side) {
  constexpr long kMargin = 4;
  CZR_DrawContext context;
  if (!context.CreateSurface(side, side, SurfaceKind::Rgb)) return {};
  context.FillAll(0xFFFFFFu);
  ZR_DrawDesign(object, context, {kMargin, kMargin, side - kMargin, side - kMargin});
  return context.CreateImage();
}

}  // namespace

std::function<CZR_Image(const CZR_Path& file, long side)> FilePreviews::GetReader() const {
  return [asked = m_asked](const CZR_Path& file, long side) {
    Reading reading(asked);
    const FileType* const type = ZR_FindFileType(file.GetExtension());
    if (type && type->kind == FileKind::Project) return ZR_ReadProjectPreview(file, side);
    const ObjectPtr object = ReadDrawing(file, reading);
    return object && !reading.IsCancelled() ? Draw(*object, side) : CZR_Image();
  };
}
