#include "trace/TraceFormats.h"

#include "formats/base/Formats.h"
#include "trace/PngCut.h"

void ZR_AddTraceFormats() {
  Importer& row = ZR_Importers()["png"];
  row = ZR_ImporterOf([plain = row](const CZR_Path& file, ImportFlags flags, CZR_VyrnObjectImporter& importer) {
    return HasAny(flags, ImportFlags::AsPicture) ? plain.make()->Import(file, flags)
                                                 : ZR_ImportPngCut(file, true, importer.m_progress);
  });
}
