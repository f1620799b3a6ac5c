// A patch that shows a colour, a pattern, a gradient, or that there is none. A click reaches the dialog as a command.
// In the layout any self-drawn view with a minimumSize: 48 x 24 suits a button.
#pragma once

#include <variant>

#include "draw/Image.h"
#include "draw/VyrnGradient.h"
#include "ui/controls/Control.h"

class Swatch : public CZR_Control, public ViewClient {
 public:
  // SetMixed: several objects have different colours, and a mark is shown in place of one.
  void SetNone() { Set({}, false); }
  void SetColor(const CZR_Color& color, bool isMixed = false) { Set(color, isMixed); }
  void SetPatternImage(const CZR_Image& image, bool isMixed = false);
  void SetGradient(const CZR_VyrnGradient& gradient, bool isMixed = false) { Set(gradient, isMixed); }
  CZR_Color GetColor() const;  // black when the swatch shows something else
  bool IsMixed() const { return m_isMixed; }
  void SetSelected(bool selected);  // draws a ring around it

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseUp(const MouseEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;  // Space clicks
  bool WantsFocus() const override { return false; }

 protected:
  virtual void OnClick() { TellDialog(); }

 private:
  using Shown = std::variant<std::monostate, CZR_Color, CZR_Image, CZR_VyrnGradient>;
  void Set(Shown shown, bool isMixed);
  void PaintContent(CZR_DrawContext& context, const CZR_Rect& rect) const;

  Shown m_shown{CZR_Color()};
  bool m_isMixed = false, m_isSelected = false;
};

void ZR_DrawColorPatch(CZR_DrawContext& context, const CZR_DoubleRect& rect, const CZR_Color& color);  // in lists, tabs
