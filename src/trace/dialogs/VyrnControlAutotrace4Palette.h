// The colours of a colour trace as swatches; a click switches one off or on.
#pragma once

#include "trace/TraceRun.h"
#include "ui/controls/CellGrid.h"

class CZR_VyrnControlAutotrace4Palette : public CellGrid {
 public:
  explicit CZR_VyrnControlAutotrace4Palette(TraceRun& run) : m_run(run) {}

  void Refresh();  // call it when the colours have changed

  void OnMouseDown(const MouseEvent& event) override;
  void OnSize(long, long) override { FitContent(); }

 private:
  long CountCells() const override { return long(m_run.GetBitmap().GetPalette().size()); }
  CZR_Rect GetCell(long index) const override;
  void PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  long CountColumns() const;
  void FitContent();

  TraceRun& m_run;
};
