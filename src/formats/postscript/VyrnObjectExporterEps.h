// A page as EPS, where it lies on the mat, in a box just around what it shows. Nothing is translucent in it.
#pragma once

#include "formats/base/VyrnObjectExporter.h"

class CZR_VyrnObjectExporterEps : public CZR_VyrnObjectExporter {
 public:
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;
};
