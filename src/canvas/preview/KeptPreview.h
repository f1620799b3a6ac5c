// Previews over which something moves: their objects are drawn once, into a picture.
#pragma once

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "draw/DrawContext.h"

class KeptPreview : public CZR_VyrnControlObjectPreview {
 public:
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) final;

 protected:
  virtual void DrawKept(CZR_DrawContext& picture) { CZR_VyrnControlObjectPreview::Paint(picture, GetClientRect()); }
  virtual void DrawLive(CZR_DrawContext& context) = 0;
  void OnContentChanged() override;

 private:
  CZR_DrawContext m_picture;
};

// A preview in which the user puts down a line by releasing the mouse button. By keyboard, the arrows move a cross,
// and Space is the button.
class LinePreview : public KeptPreview {
 public:
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnKeyUp(const KeyEvent& event) override;
  void OnFocusLost() override;
  bool WantsFocus() const override { return true; }

 protected:
  enum class Guide { None, Horizontal, Vertical };

  virtual Guide OnPress(Point inches) = 0;  // the line that follows the pointer; None: the release is not told either
  virtual void OnRelease(Point inches) = 0;
  virtual void OnHover(Point /*inches*/) {}
  void DrawLive(CZR_DrawContext& context) override;

 private:
  std::optional<Point> m_pointer;
  Guide m_guide = Guide::None;
  bool m_showsCross = false, m_isSpaceDown = false;
};
