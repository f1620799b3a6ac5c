#include "formats/svg/SvgFormats.h"

#include "core/settings/VyrnAppSettings.h"
#include "formats/base/Formats.h"
#include "formats/svg/VyrnObjectExporterSvg.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "output/ExportedMarks.h"

void ZR_AddSvgFormats() {
  for (const char* ending : {"svg", "svgz"}) ZR_Importers()[ending].make = std::make_unique<CZR_VyrnObjectImporterSvg>;
  const auto write = [](bool byTiles, const CZR_VyrnPage& page, const CZR_Path& file, ExportParts parts) {
    const CZR_VyrnAppSettings& settings = ZR_AppSettings();
    const ExportedMarks marks(page);
    CZR_VyrnExportOptions options{.m_dDpi = double(settings.export_dpi),
                                  .m_bSelectionOnly = parts == ExportParts::Selected,
                                  .m_bFixedOutput = settings.export_svg_ds,
                                  .m_bTiles = byTiles,
                                  .m_regMarks = marks.List()};
    return CZR_VyrnObjectExporterSvg().Export(page, file, options);
  };
  ZR_Exporters()["svg"].write = std::bind_front(write, false);
  ZR_Exporters()["svg"].writeTiles = std::bind_front(write, true);
}
