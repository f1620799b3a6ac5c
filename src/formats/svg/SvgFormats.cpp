#include "formats/svg/SvgFormats.h"

#include "formats/base/Formats.h"
#include "formats/svg/VyrnObjectExporterSvg.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "output/ExportedMarks.h"

void ZR_AddSvgFormats() {
  for (const char* ending : {"svg", "svgz"}) {
    ZR_Importers()[ending].make = [] { return std::make_unique<CZR_VyrnObjectImporterSvg>(); };
  }
  const auto write = [](bool byTiles, const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers) {
    const ExportedMarks marks(page, answers.stored.wantsRegMarks);
    CZR_VyrnExportOptions options{.m_dDpi = double(answers.stored.dpi),
                                  .m_bSelectionOnly = answers.parts == ExportParts::Selected,
                                  .m_bFixedOutput = answers.stored.designSpace,
                                  .m_bTiles = byTiles,
                                  .m_regMarks = marks.List(),
                                  .openPathsApart = answers.stored.openPathsApart};
    return CZR_VyrnObjectExporterSvg().Export(page, file, options);
  };
  ZR_Exporters()["svg"].write = std::bind_front(write, false);
  ZR_Exporters()["svg"].writeTiles = std::bind_front(write, true);
}
