#include "ui/color/ColorBox.h"

#include "ui/Arrows.h"

void ColorBox::Arrange(std::span<ColorBox> grid, long columns) {
  for (ColorBox& box : grid) {
    box.m_grid = grid;
    box.m_columns = columns;
  }
}

bool ColorBox::OnKeyDown(const KeyEvent& event) {
  if (event.key == Key::Space) {
    OnClick();
    return true;
  }
  if (event.key == Key::Tab) m_grid.front().SetFocus();  // from its first box, the focus leaves the grid, also backward
  const std::optional<Point> step = ZR_GetArrowDirection(event.key);
  if (!step) return false;
  const long next = (this - m_grid.data()) + long(step->x) + long(step->y) * m_columns;
  if (next >= 0 && next < std::ssize(m_grid)) m_grid[std::size_t(next)].SetFocus();
  return true;
}
