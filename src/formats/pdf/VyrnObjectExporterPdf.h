// A page as a PDF file, or a file for each of its tiles: "design.pdf", "design_T02.pdf" and so on.
#pragma once

#include "formats/base/VyrnObjectExporter.h"

class CZR_VyrnObjectExporterPdf : public CZR_VyrnObjectExporter {
 public:
  // A tile that cannot be written does not stop the others, but the answer is false.
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;
};
