// Cut files of ScanNCut machines: pieces of paths, and a small picture. Readers.h has the way in.
#pragma once

#include "formats/base/VyrnObjectExporter.h"

class CZR_VyrnObjectExporterFcm : public CZR_VyrnObjectExporter {
 public:
  // A piece for each object at the top of the page, or in a folder there, as imports are.
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;
  // As one piece, neither welded, dashed nor cropped. The object is moved to the origin. False, too: there is nothing
  // to cut.
  bool ExportWithPreview(CZR_VyrnObject& object, const CZR_Path& path);
};
