/*
 * Registers the import of Illustrator and EPS files and the export of EPS. An import tries the
 * PostScript reader first and may then turn to the PDF importer; progress and report go through
 * the caller's row.
 */
#include "formats/postscript/PostscriptFormats.h"

#include "formats/base/VectorExport.h"
#include "formats/postscript/VyrnObjectExporterEps.h"
#include "formats/postscript/VyrnObjectImporterPs.h"

// A file that gives nothing as PostScript is read as the first page of a PDF: always, or only if it is one.
static ObjectPtr Import(bool triesAllAsPdf, const CZR_Path& file, ImportFlags flags, CZR_VyrnObjectImporter& row) {
  CZR_VyrnObjectImporterPs postscript;
  postscript.m_progress = row.m_progress;
  ObjectPtr group = postscript.Import(file, flags);
  row.m_report = postscript.m_report;
  const bool isPdf = row.m_report.problem == Text::kIsPdf;
  // Without a PDF importer, the PostScript result stands.
  const Importer* const pdfRow = ZR_FindImporter(CZR_Path("drawing.pdf"));
  if (group || !pdfRow || !(isPdf || triesAllAsPdf) || row.IsCancelled()) return group;
  const std::unique_ptr<CZR_VyrnObjectImporter> pdf = pdfRow->make();
  pdf->m_progress = row.m_progress;
  group = pdf->ImportPage(file, 0, flags);
  // If an Illustrator file fails both ways and is not PDF, the user gets the PostScript report,
  // which fits the file better.
  if (group || isPdf) row.m_report = pdf->m_report;
  return group;
}

void ZR_AddPostscriptFormats() {
  ZR_Importers()["ai"] = ZR_ImporterOf(std::bind_front(Import, true));
  ZR_Importers()["eps"] = ZR_ImporterOf(std::bind_front(Import, false));
  ZR_Exporters()["eps"].write = [](const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers) {
    return ZR_ExportVectors(CZR_VyrnObjectExporterEps(), page, file, answers);
  };
}
