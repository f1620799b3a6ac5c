// A page as straight moves: for a cutting plotter, or a machine that takes G-code.
#pragma once

#include <optional>

#include "document/cut/Doubts.h"
#include "formats/base/PlotOptions.h"
#include "formats/base/VyrnObjectExporter.h"

class CZR_VyrnObjectExporterPlt : public CZR_VyrnObjectExporter {
 public:
  explicit CZR_VyrnObjectExporterPlt(const PlotOptions& plot = {}) : m_plot(plot) {}
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;

 private:
  PlotOptions m_plot;
};

class CutDrawing;

// Colors that need other power go into files of their own, while the rest is hidden. On one sheet they fit if all begin
// at the corner of the whole drawing. None: this one begins there.
struct SheetCorner {
  Doubt doubt;
  bool isTaken;
  Point at;
};
std::optional<SheetCorner> ZR_FindSheetCorner(const CZR_VyrnPage& page, const CutDrawing& drawing);

// Millimetres from the bottom left of all that is written, or of the whole drawing, y upward.
class CZR_VyrnObjectExporterGCode : public CZR_VyrnObjectExporter {
 public:
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) override;
};
