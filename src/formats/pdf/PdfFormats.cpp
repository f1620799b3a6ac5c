/*
 * Registers the reader and the writer of PDF under "pdf" in the tables of formats. Both ways of
 * writing share one lambda, whose first argument is bound beforehand to choose between whole pages
 * and tiles.
 */
#include "formats/pdf/PdfFormats.h"

#include "formats/base/VectorExport.h"
#include "formats/pdf/VyrnObjectExporterPdf.h"
#include "formats/pdf/VyrnObjectImporterPdf.h"

void ZR_AddPdfFormats() {
  ZR_Importers()["pdf"].make = [] { return std::make_unique<CZR_VyrnObjectImporterPdf>(); };
  const auto write = [](bool byTiles, const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers) {
    return ZR_ExportVectors(CZR_VyrnObjectExporterPdf(), page, file, answers,
                            {.m_area = answers.paper, .m_bCutContour = answers.stored.cutContour, .m_bTiles = byTiles});
  };
  ZR_Exporters()["pdf"].write = std::bind_front(write, false);
  ZR_Exporters()["pdf"].writeTiles = std::bind_front(write, true);
}
