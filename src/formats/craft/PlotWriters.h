// A page as straight moves: for a cutting plotter, or a machine that takes G-code.
#pragma once

#include "formats/base/PlotOptions.h"
#include "formats/base/VyrnObjectExporter.h"

class CZR_VyrnObjectExporterPlt : public CZR_VyrnObjectExporter {
 public:
  explicit CZR_VyrnObjectExporterPlt(const PlotOptions& plot = {}) : m_plot(plot) {}
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;

 private:
  PlotOptions m_plot;
};

// Millimetres from the bottom left of all that is written, y upward.
class CZR_VyrnObjectExporterGCode : public CZR_VyrnObjectExporter {
 public:
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;
};
