// Pictures are fitted when they are painted, so that they follow the size of their view.
#include "ui/ControlImage.h"

#include <algorithm>
#include <cmath>

#include "draw/DrawContext.h"

namespace {
// Multiplies in double, so that the product cannot overflow a long, and rounds halves away from
// zero. `of` must not be 0.
long Scaled(long length, long by, long of) {
  return std::lround(static_cast<double>(length) * static_cast<double>(by) / static_cast<double>(of));
}
}  // namespace

void CZR_ControlImage::SetImage(const CZR_Image& image, ImageFit fit) {
  m_shown = Picture{image, fit, m_background};
  Redraw();
}

void CZR_ControlImage::SetIconImage(const CZR_Icon& icon) {
  m_shown = icon;
  Redraw();
}

void CZR_ControlImage::SetSolidColor(const CZR_Color& color) {
  m_shown = color;
  Redraw();
}

void CZR_ControlImage::Clear() {
  m_shown = {};
  Redraw();
}

// Centres the picture and shrinks it if it is too large; only ImageFit::Fit also enlarges it. The
// width is fitted first, then the height if it is still too great: 400 x 300 in a view of 200 x
// 100 becomes 200 x 150, then 133 x 100, with left 34 and top 0. The early return keeps a zero
// size out of the divisions.
CZR_Rect CZR_ControlImage::ComputeImageRect(long width, long height, ImageFit fit) const {
  const CZR_Rect client = GetClientRect();
  if (width < 1 || height < 1) return {};
  if (client.Width() < width || fit == ImageFit::Fit) {
    height = Scaled(height, client.Width(), width);
    width = client.Width();
  }
  if (client.Height() < height) {
    width = Scaled(width, client.Height(), height);
    height = client.Height();
  }
  const long left = client.Width() / 2 - width / 2, top = client.Height() / 2 - height / 2;
  return {left, top, left + width, top + height};
}

void CZR_ControlImage::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  if (const auto* const picture = std::get_if<Picture>(&m_shown)) {
    context.FillRect(dirty, picture->background);
    context.DrawImage(picture->image,
                      ComputeImageRect(picture->image.GetWidth(), picture->image.GetHeight(), picture->fit));
  }
  // As a 1 x 1 picture, the icon gets the largest centred square: 100 x 100 in a view of 200 x
  // 100.
  if (const auto* const icon = std::get_if<CZR_Icon>(&m_shown))
    context.DrawIcon(*icon, ComputeImageRect(1, 1, ImageFit::Fit));
  if (const auto* const color = std::get_if<CZR_Color>(&m_shown)) context.FillRect(dirty, *color);
}
