#include "formats/pdf/PdfFormats.h"

#include "formats/base/Formats.h"
#include "formats/pdf/VyrnObjectExporterPdf.h"
#include "formats/pdf/VyrnObjectImporterPdf.h"
#include "output/ExportedMarks.h"

void ZR_AddPdfFormats() {
  ZR_Importers()["pdf"].make = [] { return std::make_unique<CZR_VyrnObjectImporterPdf>(); };
  const auto write = [](bool byTiles, const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers) {
    const ExportedMarks marks(page, answers.stored.wantsRegMarks);
    CZR_VyrnExportOptions options{.m_dDpi = double(answers.stored.dpi),
                                  .m_bSelectionOnly = answers.parts == ExportParts::Selected,
                                  .m_bCutContour = answers.stored.cutContour,
                                  .m_bTiles = byTiles,
                                  .m_regMarks = marks.List(),
                                  .openPathsApart = answers.stored.openPathsApart};
    return CZR_VyrnObjectExporterPdf().Export(page, file, options);
  };
  ZR_Exporters()["pdf"].write = std::bind_front(write, false);
  ZR_Exporters()["pdf"].writeTiles = std::bind_front(write, true);
}
