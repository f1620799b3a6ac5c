#include "canvas/TextCaret.h"

#include "canvas/MatGeometry.h"
#include "draw/DrawContext.h"
#include "ui/Dialog.h"

void TextCaret::Show(bool shown, CZR_Dialog* dialog) {
  if (shown == m_isShown) return;
  m_isShown = m_isDark = shown;
  ++m_turn;
  if (shown && dialog) Blink(*dialog, m_turn);
  m_redraw();
}

void TextCaret::Blink(CZR_Dialog& dialog, unsigned turn) {
  dialog.After(std::chrono::milliseconds(500), [this, &dialog, turn] {
    if (turn != m_turn) return;
    m_isDark = !m_isDark;
    m_redraw();
    Blink(dialog, turn);
  });
}

void TextCaret::SetLine(Point from, Point to) {
  m_from = from;
  m_to = to;
  m_isDark = m_isShown;
  m_redraw();
}

void TextCaret::Draw(CZR_DrawContext& context, const MatGeometry& geometry) const {
  if (!m_isDark) return;
  const Point from = geometry.DocToView(m_from * (1 / kUnitsPerInch));
  const Point to = geometry.DocToView(m_to * (1 / kUnitsPerInch));
  context.SetColor(0);
  context.SetLineWidth(1);
  context.MoveTo(from.x, from.y);
  context.LineTo(to.x, to.y);
  context.Stroke();
}
