#include "ui/color/Swatch.h"

#include "ui/Theme.h"

namespace {

constexpr double kRadius = 3;

// Seen on every colour, and on every desktop.
void DrawEdge(CZR_DrawContext& context, const CZR_DoubleRect& rect) {
  ZR_AddRoundRect(context, ZR_Inset(rect, 0.5), kRadius - 0.5);
  context.SetLineWidth(1);
  context.SetColorAlpha(ZR_GetTheme().text, 0.35);
  context.Stroke();
}

void DrawRedLine(CZR_DrawContext& context, Point from, Point to) {
  context.SetColor(0x0000FF);  // 0xBBGGRR
  context.SetLineWidth(2);
  context.MoveTo(from.x, from.y);
  context.LineTo(to.x, to.y);
  context.Stroke();
}

}  // namespace

void ZR_DrawColorPatch(CZR_DrawContext& context, const CZR_DoubleRect& rect, const CZR_Color& color) {
  ZR_AddRoundRect(context, rect, kRadius);
  context.SetColor(color);
  context.Fill();
  DrawEdge(context, rect);
}

void Swatch::Set(Shown shown, bool isMixed) {
  m_shown = std::move(shown);
  m_isMixed = isMixed;
  Redraw();
}

void Swatch::SetPatternImage(const CZR_Image& image, bool isMixed) {
  const CZR_Rect room = GetClientRect();
  Set(image.ResizedCopy(2 * room.Width(), 2 * room.Height(), true), isMixed);  // twice, for sharp screens
}

CZR_Color Swatch::GetColor() const {
  const auto* const color = std::get_if<CZR_Color>(&m_shown);
  return color ? *color : CZR_Color();
}

void Swatch::SetSelected(bool selected) {
  m_isSelected = selected;
  Redraw();
}

void Swatch::PaintContent(CZR_DrawContext& context, const CZR_Rect& rect) const {
  const CZR_DoubleRect box = rect;
  context.FillRect(box, 0xFFFFFF);
  if (m_isMixed) return DrawRedLine(context, {box.left, box.Center().y}, {box.right, box.Center().y});
  if (const auto* const color = std::get_if<CZR_Color>(&m_shown)) return context.FillRect(box, *color);
  if (const auto* const gradient = std::get_if<CZR_VyrnGradient>(&m_shown)) return gradient->Draw(context, rect, true);
  const auto* const image = std::get_if<CZR_Image>(&m_shown);
  if (!image) return DrawRedLine(context, {box.left, box.top}, {box.right, box.bottom});
  context.DrawImage(
      *image, {box.left, box.top, box.left + double(image->GetWidth()) / 2, box.top + double(image->GetHeight()) / 2});
}

void Swatch::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Theme theme = ZR_GetTheme();
  const CZR_Rect all = GetClientRect();
  const long ring = m_isSelected ? 3 : 0;
  const CZR_Rect rect{ring, ring, all.right - ring, all.bottom - ring};
  ZR_AddRoundRect(context, rect, kRadius);
  context.BeginClip();
  PaintContent(context, rect);
  context.EndClip();
  DrawEdge(context, rect);
  if (!IsEnabled()) context.FillRectBlend(all, theme.window, 0.65);
  if (!m_isSelected) return;
  ZR_AddRoundRect(context, ZR_Inset(all, 1), kRadius + 2);
  context.SetLineWidth(2);
  context.SetColor(theme.accent);
  context.Stroke();
}

bool Swatch::OnKeyDown(const KeyEvent& event) {
  if (event.key != Key::Space) return false;
  OnClick();
  return true;
}

void Swatch::OnMouseUp(const MouseEvent& event) {
  if (event.button == 0 && CZR_DoubleRect(GetClientRect()).Contains(event.at)) OnClick();
}
