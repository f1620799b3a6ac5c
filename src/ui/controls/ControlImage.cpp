// Pictures are fitted when they are painted, so that they follow the size of their view.
#include "ui/controls/ControlImage.h"

#include <algorithm>
#include <cmath>

#include "draw/DrawContext.h"
#include "ui/Theme.h"

namespace {
long Scaled(long length, long by, long of) {
  return std::lround(static_cast<double>(length) * static_cast<double>(by) / static_cast<double>(of));
}
}  // namespace

void CZR_ControlImage::SetImage(const CZR_Image& image, ImageFit fit) {
  m_shown = Picture{image, fit, m_background};
  std::get<Picture>(m_shown).image.Premultiply();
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

// A photograph is shrunk once, not at every paint; to twice the size of its place, for sharp screens.
const CZR_Image& CZR_ControlImage::Picture::ForSize(long width, long height) {
  if (image.GetWidth() <= 2 * width || image.GetHeight() <= 2 * height) return image;
  if (small.GetWidth() != 2 * width || small.GetHeight() != 2 * height)
    small = image.ResizedCopy(2 * width, 2 * height, false);
  return small;
}

void CZR_ControlImage::PaintBackground(CZR_DrawContext& context, const CZR_Rect& dirty) const {
  if (const auto* const picture = std::get_if<Picture>(&m_shown)) context.FillRect(dirty, picture->background);
}

void CZR_ControlImage::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  PaintBackground(context, dirty);
  if (auto* const picture = std::get_if<Picture>(&m_shown)) {
    const CZR_Rect rect = ComputeImageRect(picture->image.GetWidth(), picture->image.GetHeight(), picture->fit);
    context.DrawImage(picture->ForSize(rect.Width(), rect.Height()), rect);
  }
  if (const auto* const icon = std::get_if<CZR_Icon>(&m_shown))
    context.DrawIcon(*icon, ComputeImageRect(1, 1, ImageFit::Fit));
  const auto* const color = std::get_if<CZR_Color>(&m_shown);
  if (!color) return;
  context.FillRect(dirty, *color);
  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(GetClientRect(), 0.5), ZR_GetTheme().faintText);  // white is seen on white
}
