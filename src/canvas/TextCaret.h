// The caret of a text that is being typed. It blinks while it is shown, and is drawn over the mat at every paint.
#pragma once

#include <functional>

#include "geometry/Point.h"

class CZR_Dialog;
class CZR_DrawContext;
class MatGeometry;

class TextCaret {
 public:
  explicit TextCaret(std::function<void()> redraw) : m_redraw(std::move(redraw)) {}

  void Show(bool shown, CZR_Dialog* dialog);  // the dialog's timer makes it blink; null: it does not, or is hidden
  bool IsShown() const { return m_isShown; }
  void SetLine(Point from, Point to);  // units; the caret is seen at once, and blinks from then on
  Point GetEnd() const { return m_to; }
  void Draw(CZR_DrawContext& context, const MatGeometry& geometry) const;

 private:
  void Blink(CZR_Dialog& dialog, unsigned turn);

  std::function<void()> m_redraw;
  Point m_from{}, m_to{};
  bool m_isShown = false, m_isDark = false;
  unsigned m_turn = 0;  // tells an old clock from the running one
};
