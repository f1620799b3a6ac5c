#include "canvas/preview/KeptPreview.h"

#include <cmath>

#include "ui/Arrows.h"
#include "ui/Theme.h"

void KeptPreview::OnContentChanged() {
  m_picture.ReleaseSurface();
  Redraw();
}

void KeptPreview::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const CZR_Rect view = GetClientRect();
  const double scale = context.GetDeviceScale();
  if (!m_picture.HasSurface() || m_picture.GetRect() != view || m_picture.GetDeviceScale() != scale) {
    m_picture.CreateSurface(view.Width(), view.Height(), SurfaceKind::Rgb, scale);
    DrawKept(m_picture);
  }
  m_picture.DrawTo(context, 0, 0);
  DrawLive(context);
}

void LinePreview::OnMouseDown(const MouseEvent& event) {
  if (event.button != 0) return;
  m_pointer = event.at;
  m_showsCross = m_isSpaceDown;
  m_guide = OnPress(ViewToDoc(event.at));
  Redraw();
}

void LinePreview::OnMouseMove(const MouseEvent& event) {
  if (m_guide == Guide::None) return OnHover(ViewToDoc(event.at));
  m_pointer = event.at;
  Redraw();
}

void LinePreview::OnMouseUp(const MouseEvent& event) {
  if (event.button != 0 || std::exchange(m_guide, Guide::None) == Guide::None) return;
  OnRelease(ViewToDoc(event.at));
  Redraw();
}

bool LinePreview::OnKeyDown(const KeyEvent& event) {
  const CZR_DoubleRect view = GetClientRect();
  const Point way = ZR_GetArrowDirection(event.key).value_or(Point{});
  if (way == Point{} && event.key != Key::Space) return false;
  const Point to = m_pointer.value_or(view.Center()) + way * (event.modifiers & kShift ? 1 : 10);
  m_pointer = {std::clamp(to.x, 0.0, view.right), std::clamp(to.y, 0.0, view.bottom)};
  m_showsCross = true;
  if (event.key == Key::Space && !std::exchange(m_isSpaceDown, true)) OnMouseDown({*m_pointer});
  Redraw();
  return true;
}

bool LinePreview::OnKeyUp(const KeyEvent& event) {
  if (event.key != Key::Space || !std::exchange(m_isSpaceDown, false)) return false;
  OnMouseUp({*m_pointer});
  return true;
}

void LinePreview::OnFocusLost() {
  OnKeyUp({Key::Space});
  m_showsCross = false;
  Redraw();
}

void LinePreview::DrawLive(CZR_DrawContext& context) {
  if (!m_pointer) return;
  const CZR_DoubleRect view = GetClientRect();
  const double x = std::floor(m_pointer->x), y = std::floor(m_pointer->y);
  const Rgb color = ZR_GetTheme().accent;
  if (m_guide == Guide::Horizontal) context.FillRect(CZR_DoubleRect{0, y, view.right, y + 1}, color);
  if (m_guide == Guide::Vertical) context.FillRect(CZR_DoubleRect{x, 0, x + 1, view.bottom}, color);
  if (!m_showsCross) return;
  context.FillRect(CZR_DoubleRect{x - 8, y, x + 9, y + 1}, color);
  context.FillRect(CZR_DoubleRect{x, y - 8, x + 1, y + 9}, color);
}
