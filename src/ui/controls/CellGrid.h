// A scrolled view of cells in rows, which also works by keyboard: the arrows move a frame, and Space clicks its cell.
#pragma once

#include "ui/controls/ControlScrollView.h"

class CellGrid : public CZR_ControlScrollViewContent {
 public:
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) final;
  bool OnKeyDown(const KeyEvent& event) override;
  void OnFocusLost() override;

 protected:
  virtual long CountCells() const = 0;
  virtual CZR_Rect GetCell(long index) const = 0;
  virtual void PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) = 0;

 private:
  long CountFirstRow() const;

  long m_framed = 0;
  bool m_showsFrame = false;
};
