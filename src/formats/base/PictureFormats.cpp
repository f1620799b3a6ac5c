#include "formats/base/PictureFormats.h"

#include "formats/base/Formats.h"
#include "output/VyrnImageExporter.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"

// Reads a picture by its content, whatever its ending.
static ObjectPtr ImportPicture(const CZR_Path& file, ImportFlags, CZR_VyrnObjectImporter& importer) {
  auto image = std::make_unique<CZR_VyrnObjectImage>();
  if (image->LoadFromFile(file)) {
    importer.m_report.unstatedSize = ZR_GetUnstatedSize(*image);
    return importer.IsCancelled() ? nullptr : std::move(image);
  }
  const std::optional<Bytes> bytes = file.ReadWholeFile();
  if (bytes && ZR_IsImageTooLarge(*bytes)) importer.m_report.problem = Text::kTooComplex;
  return nullptr;
}

void ZR_AddPictureFormats() {
  constexpr std::pair<const char*, ImageFormat> kRows[] = {{"bmp", ImageFormat::Bmp},
                                                           {"gif", ImageFormat::Gif},
                                                           {"jpg", ImageFormat::Jpeg},
                                                           {"png", ImageFormat::Png},
                                                           {"tiff", ImageFormat::Tiff}};
  for (const auto& [ending, format] : kRows) {
    ZR_Importers()[ending] = ZR_ImporterOf(ImportPicture);
    if (format == ImageFormat::Gif) continue;
    ZR_Exporters()[ending].write = [format](const CZR_VyrnPage& page, const CZR_Path& file,
                                            const ExportAnswers& answers) {
      CZR_VyrnImageExportOptions options = answers.stored;
      options.selectionOnly = answers.parts == ExportParts::Selected;
      return ZR_ExportPicture(format, page, file, std::move(options));
    };
  }
}
