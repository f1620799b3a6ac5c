#include "formats/pdf/PdfFormats.h"

#include "core/settings/VyrnAppSettings.h"
#include "formats/base/Formats.h"
#include "formats/pdf/VyrnObjectExporterPdf.h"
#include "formats/pdf/VyrnObjectImporterPdf.h"
#include "output/ExportedMarks.h"

void ZR_AddPdfFormats() {
  ZR_Importers()["pdf"].make = [] { return std::make_unique<CZR_VyrnObjectImporterPdf>(); };
  const auto write = [](bool byTiles, const CZR_VyrnPage& page, const CZR_Path& file, ExportParts parts) {
    const CZR_VyrnAppSettings& settings = ZR_AppSettings();
    const ExportedMarks marks(page);
    CZR_VyrnExportOptions options{.m_dDpi = double(settings.export_dpi),
                                  .m_bSelectionOnly = parts == ExportParts::Selected,
                                  .m_bCutContour = settings.export_pdf_vw,
                                  .m_bTiles = byTiles,
                                  .m_regMarks = marks.List()};
    return CZR_VyrnObjectExporterPdf().Export(page, file, options);
  };
  ZR_Exporters()["pdf"].write = std::bind_front(write, false);
  ZR_Exporters()["pdf"].writeTiles = std::bind_front(write, true);
}
