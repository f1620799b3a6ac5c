#include "formats/svg/SvgFormats.h"

#include "formats/base/VectorExport.h"
#include "formats/svg/VyrnObjectExporterSvg.h"
#include "formats/svg/VyrnObjectImporterSvg.h"

void ZR_AddSvgFormats() {
  for (const char* ending : {"svg", "svgz"}) {
    ZR_Importers()[ending].make = [] { return std::make_unique<CZR_VyrnObjectImporterSvg>(); };
  }
  const auto write = [](bool byTiles, const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers) {
    return ZR_ExportVectors(CZR_VyrnObjectExporterSvg(), page, file, answers,
                            {.m_bFixedOutput = answers.stored.designSpace, .m_bTiles = byTiles});
  };
  ZR_Exporters()["svg"].write = std::bind_front(write, false);
  ZR_Exporters()["svg"].writeTiles = std::bind_front(write, true);
}
