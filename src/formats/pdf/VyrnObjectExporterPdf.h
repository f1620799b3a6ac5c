// A page as a PDF file, or a file for each of its tiles: "design.pdf", "design_T02.pdf" and so on.
#pragma once

#include "formats/base/VyrnObjectExporter.h"

class CZR_VyrnObjectExporterPdf : public CZR_VyrnObjectExporter {
 public:
  // If a tile cannot be written, the others still are, and the first failure is the result.
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;
};
