// A page as an SVG file, or a file for each of its tiles: "design.svg", "design.svg_T02.svg" and so on, as they have
// always been called.
#pragma once

#include "formats/base/VyrnObjectExporter.h"

class CZR_VyrnObjectExporterSvg : public CZR_VyrnObjectExporter {
 public:
  // If a tile cannot be written, the others still are, and the first failure is the result.
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;
};
