#include "ui/controls/CellGrid.h"

#include <algorithm>

#include "ui/Arrows.h"
#include "ui/Theme.h"

// In two colours, to be seen on any cell.
void CellGrid::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  PaintCells(context, dirty);
  if (!m_showsFrame || m_framed >= CountCells()) return;
  const Theme theme = ZR_GetTheme();
  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(GetCell(m_framed), 2.5), theme.text);
  context.StrokeRect(ZR_Inset(GetCell(m_framed), 3.5), theme.base);
}

long CellGrid::CountFirstRow() const {
  long count = 1;
  while (count < CountCells() && GetCell(count).top == GetCell(0).top) ++count;
  return count;
}

bool CellGrid::OnKeyDown(const KeyEvent& event) {
  const Point step = ZR_GetArrowDirection(event.key).value_or(Point{});
  if (CountCells() == 0 || (step == Point{} && event.key != Key::Space)) return false;
  m_framed = std::clamp(m_framed + long(step.x) + long(step.y) * CountFirstRow(), 0L, CountCells() - 1);
  m_showsFrame = true;
  const CZR_Rect cell = GetCell(m_framed), seen = GetVisibleRect();
  ScrollTo(seen.left, std::min(std::max(seen.top, cell.bottom - seen.Height()), cell.top));
  Redraw();
  if (event.key == Key::Space) OnMouseDown({.at = CZR_DoubleRect(cell).Center(), .clicks = 1});
  return true;
}

void CellGrid::OnFocusLost() {
  m_showsFrame = false;
  Redraw();
}
