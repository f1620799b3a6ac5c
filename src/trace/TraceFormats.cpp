#include "trace/TraceFormats.h"

#include "formats/base/Formats.h"
#include "raster/VyrnObjectImage.h"
#include "trace/PngCut.h"

void ZR_AddTraceFormats() {
  Importer& row = ZR_Importers()["png"];
  row = ZR_ImporterOf([plain = row](const CZR_Path& file, ImportFlags flags, CZR_VyrnObjectImporter& importer) {
    const bool isPicture = HasAny(flags, ImportFlags::AsPicture);
    ObjectPtr object = isPicture ? nullptr : ZR_ImportPngCut(file, true, importer.m_progress);
    if (object) importer.m_report.unstatedSize = ZR_GetUnstatedSize(*object);
    if (object || importer.IsCancelled()) return object;
    const std::unique_ptr<CZR_VyrnObjectImporter> picture = plain.make();
    picture->m_progress = importer.m_progress;
    if (ObjectPtr read = picture->Import(file, flags); isPicture) object = std::move(read);
    importer.m_report = picture->m_report;
    return object;
  });
}
