/*
 * Lays the stone shapes out in square cells, row by row, draws them and lets a click choose one.
 * GetCell alone decides where a cell lies; painting, hit testing and the content height all ask it
 * and so agree. The choice is a pointer that painting compares with the addresses in
 * ZR_GetStoneShapes, so SetStone needs a pointer into that same list.
 */
#include "generators/dialogs/VyrnControlRhinestoneStones.h"

#include "generators/stones/Shapes.h"
#include "ui/Theme.h"

static constexpr long kCell = 40;

long CZR_VyrnControlRhinestoneStones::CountCells() const { return std::ssize(ZR_GetStoneShapes()); }

CZR_Rect CZR_VyrnControlRhinestoneStones::GetCell(long index) const {
  // A view 130 wide holds 3 columns, so index 7 lands in row 2, column 1: from (40, 80) to (80,
  // 120). The max keeps one column in a view narrower than a cell, where the division would
  // otherwise be by zero.
  const auto [row, column] = std::div(index, std::max(GetVisibleRect().Width() / kCell, 1L));
  return {column * kCell, row * kCell, (column + 1) * kCell, (row + 1) * kCell};
}

void CZR_VyrnControlRhinestoneStones::SetStone(const StoneShape* stone) {
  m_stone = stone;
  Redraw();
}

void CZR_VyrnControlRhinestoneStones::OnSize(long, long) {
  // The last cell is in the lowest row, so its bottom is the height of all. Without shapes there
  // is no last cell to ask.
  if (CountCells() > 0) SetContentSize(0, GetCell(CountCells() - 1).bottom);
}

void CZR_VyrnControlRhinestoneStones::PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) {
  const Theme theme = ZR_GetTheme();
  context.FillRect(dirty, theme.base);
  const std::vector<StoneShape>& shapes = ZR_GetStoneShapes();
  for (long i = 0; i < CountCells(); ++i) {
    const CZR_DoubleRect hole = ZR_Inset(GetCell(i), 4);
    shapes[i].Draw(context, {&hole, 1}, nullptr);
    context.SetLineWidth(2);
    if (&shapes[i] == m_stone) context.StrokeRect(ZR_Inset(GetCell(i), 1), theme.accent);
  }
}

void CZR_VyrnControlRhinestoneStones::OnMouseDown(const MouseEvent& event) {
  const std::vector<StoneShape>& shapes = ZR_GetStoneShapes();
  for (long i = 0; i < CountCells(); ++i) {
    if (!CZR_DoubleRect(GetCell(i)).Contains(event.at)) continue;
    SetStone(&shapes[i]);
    return TellDialog();
  }
}
