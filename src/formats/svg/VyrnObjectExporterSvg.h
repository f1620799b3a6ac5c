// A page as an SVG file, or a file for each of its tiles: "design.svg", "design.svg_T02.svg" and so on.
#pragma once

#include "formats/base/VyrnObjectExporter.h"

class CZR_VyrnObjectExporterSvg : public CZR_VyrnObjectExporter {
 public:
  // A tile that cannot be written does not stop the others, but the answer is false.
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;
};
