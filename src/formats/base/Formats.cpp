#include "formats/base/Formats.h"

#include <fstream>

#include "core/FileTypes.h"
#include "core/text/Ascii.h"
#include "raster/codecs/ImageFormats.h"

namespace {

class FunctionImporter : public CZR_VyrnObjectImporter {
 public:
  explicit FunctionImporter(ImportFunction read) : m_read(std::move(read)) {}
  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override { return m_read(path, flags, *this); }

 private:
  ImportFunction m_read;
};

template <class Row>
const Row* Find(const std::map<CZR_String, Row>& rows, const CZR_Path& file) {
  const CZR_String ending = file.GetExtension();
  const FileType* const type = ZR_FindFileType(ending);
  const auto found = rows.find(type ? CZR_String(type->ending) : ZR_Lower(ending));
  return found == rows.end() ? nullptr : &found->second;
}

std::string_view FindPictureEnding(const CZR_Path& file) {
  std::array<std::uint8_t, 16> start{};
  std::ifstream(file.GetPath().c_str(), std::ios::binary).read(reinterpret_cast<char*>(start.data()), start.size());
  const std::optional<ImageFormat> format = ZR_FindImageFormat(start);
  if (!format) return {};
  switch (*format) {
    case ImageFormat::Jpeg:
      return "jpg";
    case ImageFormat::Png:
      return "png";
    case ImageFormat::Tiff:
      return "tiff";
    case ImageFormat::Gif:
      return "gif";
    default:
      return "bmp";
  }
}

}  // namespace

std::map<CZR_String, Importer>& ZR_Importers() {
  static std::map<CZR_String, Importer> importers;
  return importers;
}

std::map<CZR_String, Exporter>& ZR_Exporters() {
  static std::map<CZR_String, Exporter> exporters;
  return exporters;
}

const Importer* ZR_FindImporter(const CZR_Path& file) {
  if (const Importer* const known = Find(ZR_Importers(), file)) return known;
  const auto found = ZR_Importers().find(CZR_String(FindPictureEnding(file)));
  return found == ZR_Importers().end() ? nullptr : &found->second;
}
const Exporter* ZR_FindExporter(const CZR_Path& file) { return Find(ZR_Exporters(), file); }

Importer ZR_ImporterOf(ImportFunction read) {
  return {.make = [read = std::move(read)] { return std::make_unique<FunctionImporter>(read); }};
}
