#include "formats/base/VectorExport.h"

#include "output/ExportedMarks.h"

WriteResult ZR_ExportVectors(CZR_VyrnObjectExporter&& exporter, const CZR_VyrnPage& page, const CZR_Path& file,
                             const ExportAnswers& answers, CZR_VyrnExportOptions own) {
  const PieceList marks = ZR_MakeExportedMarks(page, answers.stored.wantsRegMarks);
  own.m_dDpi = double(answers.stored.dpi);
  own.m_bSelectionOnly = answers.parts == ExportParts::Selected;
  own.m_regMarks = marks;
  own.openPathsApart = answers.stored.openPathsApart;
  return exporter.Export(page, file, own);
}
