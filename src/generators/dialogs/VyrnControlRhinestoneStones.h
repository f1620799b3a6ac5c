// All stone shapes in rows, of which one is chosen.
#pragma once

#include "ui/controls/CellGrid.h"

class StoneShape;

class CZR_VyrnControlRhinestoneStones : public CellGrid {
 public:
  void SetStone(const StoneShape* stone);
  const StoneShape* GetStone() const { return m_stone; }  // null: there are no stone shapes

  void OnMouseDown(const MouseEvent& event) override;
  void OnSize(long width, long height) override;

 private:
  long CountCells() const override;
  CZR_Rect GetCell(long index) const override;
  void PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) override;

  const StoneShape* m_stone = nullptr;
};
