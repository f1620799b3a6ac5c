#include "cutting/dialogs/cut/RowList.h"

#include <cmath>

#include "ui/Theme.h"

namespace {

constexpr double kTickLeft = 4, kTickRight = 20, kLeastDrag = 5;

void DrawTick(CZR_DrawContext& context, const Theme& theme, double middle, bool isTicked) {
  const CZR_DoubleRect box = ZR_SquareAround({(kTickLeft + kTickRight) / 2, middle}, 15);
  ZR_AddRoundRect(context, box, 2);
  context.SetColor(theme.base);
  context.Fill(true);
  context.SetColor(theme.faintText);
  context.SetLineWidth(1);
  context.Stroke();
  if (!isTicked) return;
  context.MoveTo(box.left + 3.5, middle);
  context.LineTo(box.left + 6.5, middle + 3.5);
  context.LineTo(box.right - 3, middle - 4);
  context.SetColor(theme.text);
  context.SetLineWidth(1.8);
  context.Stroke();
}

}  // namespace

void RowList::Reload() {
  m_selected = m_gap = {};
  m_pressed.reset();
  SetContentSize(1, long(GetRowCount()) * m_rowHeight);
  ScrollTo(0, 0);
  Redraw();
}

void RowList::SetAllTicks(bool isTicked) {
  for (std::size_t row = 0; row < GetRowCount(); ++row) SetTicked(row, isTicked);
  Redraw();
  m_OnChange.Fire(*this);
}

bool RowList::AreAllTicked() const {
  for (std::size_t row = 0; row < GetRowCount(); ++row) {
    if (!IsTicked(row)) return false;
  }
  return true;
}

void RowList::SelectRow(std::optional<std::size_t> row) {
  m_selected = row && *row < GetRowCount() ? row : std::nullopt;
  Redraw();
  if (!m_selected) return;
  const CZR_Rect visible = GetVisibleRect();
  const long top = long(*row) * m_rowHeight;
  ScrollTo(0, std::min(top, std::max(visible.top, top + m_rowHeight - visible.Height())));
}

void RowList::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  const Theme theme = ZR_GetTheme();
  const double width = double(GetClientRect().Width()), height = double(m_rowHeight);
  context.FillRect(dirty, theme.base);
  const auto end = std::min(GetRowCount(), std::size_t(std::max(dirty.bottom, 0L) / m_rowHeight + 1));
  for (auto row = std::size_t(std::max(dirty.top, 0L) / m_rowHeight); row < end; ++row) {
    const double top = double(row) * height;
    if (row == m_selected) context.FillRect({0, top, width, top + height}, theme.selection);
    context.FillRect({0, top + height - 1, width, top + height}, theme.line);
    if (m_kind != Plain) DrawTick(context, theme, top + height / 2, IsTicked(row));
    context.Save();
    DrawRow(context, row, {m_kind == Plain ? 0. : kTickColumn, top, width, top + height});
    context.Restore();
  }
  if (m_gap) context.FillRect({0, double(*m_gap) * height - 1, width, double(*m_gap) * height + 1}, theme.accent);
  if (!IsEnabled()) context.FillRectBlend(dirty, theme.window, 0.6);
}

void RowList::OnMouseDown(const MouseEvent& event) {
  const bool isOnRow = event.at.y >= 0 && event.at.y < double(GetRowCount()) * double(m_rowHeight);
  if (!isOnRow && m_kind == Plain) return;
  Choose(isOnRow ? std::optional(std::size_t(event.at.y) / std::size_t(m_rowHeight)) : std::nullopt);
  if (!m_selected || m_kind == Plain) return;
  if (event.at.x >= kTickLeft && event.at.x <= kTickRight) return FlipTick();
  m_pressed = event.at;
}

void RowList::OnMouseMove(const MouseEvent& event) {
  if (!m_pressed) return;
  const Point way = event.at - *m_pressed;
  if (!m_gap && std::abs(way.x) <= kLeastDrag && std::abs(way.y) <= kLeastDrag) return;
  m_gap = std::size_t(std::clamp(std::ceil(event.at.y / double(m_rowHeight) - 0.5), 0., double(GetRowCount())));
  const CZR_Rect visible = GetVisibleRect();
  if (const long y = long(event.at.y); y < visible.top || y > visible.bottom) {
    ScrollTo(0, visible.top + (y < visible.top ? -m_rowHeight : m_rowHeight) / 2);
  }
  Redraw();
}

void RowList::OnMouseUp(const MouseEvent&) {
  m_pressed.reset();
  if (m_gap) MoveSelectedTo(*std::exchange(m_gap, {}));
}

bool RowList::OnKeyDown(const KeyEvent& event) {
  if (event.key == Key::Space && m_selected && m_kind != Plain) {
    FlipTick();
    return true;
  }
  if ((event.key != Key::Up && event.key != Key::Down) || GetRowCount() == 0) return false;
  if (!m_selected) {
    Choose(0);
    return true;
  }
  const bool isUp = event.key == Key::Up;
  if (isUp ? *m_selected == 0 : *m_selected + 1 == GetRowCount()) return true;
  if (m_kind != Plain && (event.modifiers & kCommand)) {
    MoveSelectedTo(isUp ? *m_selected - 1 : *m_selected + 2);  // gap 0 is above the first row
  } else {
    Choose(isUp ? *m_selected - 1 : *m_selected + 1);
  }
  return true;
}

void RowList::Choose(std::optional<std::size_t> row) {
  SelectRow(row);
  m_OnSelect.Fire(*this);
}

void RowList::FlipTick() {
  SetTicked(*m_selected, !IsTicked(*m_selected));
  Redraw();
  m_OnChange.Fire(*this);
}

void RowList::MoveSelectedTo(std::size_t gap) {
  MoveRow(*m_selected, gap);
  SelectRow(gap > *m_selected ? gap - 1 : gap);
  m_OnChange.Fire(*this);
}
