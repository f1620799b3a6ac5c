// A page as straight moves: for a cutting plotter, or a machine that takes G-code.
#pragma once

#include "formats/base/VyrnObjectExporter.h"

struct PlotOptions {
  enum class Origin : int { TopLeft, TopRight, BottomLeft, BottomRight };  // of the mat; the numbers rise away from it
  enum class Resolution : int { Low, Normal, High };
  using enum Origin;
  using enum Resolution;

  double units = 1016;  // an inch; a whole number, like the velocity
  double penWidth = 0.35, penVelocity = 32;
  Origin origin = BottomLeft;  // as plotters count: from another corner, most programs show a mirror image
  Resolution resolution = Normal;
};
PlotOptions& ZR_NextPlotOptions();  // the answers of the dialog: the one export that follows takes them away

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
