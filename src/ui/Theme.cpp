#include "ui/Theme.h"

#include <algorithm>
#include <cmath>

namespace {

long WidthOf(const CZR_DrawContext& context, std::string_view text) {
  return context.MeasureText(text).value_or(CZR_Point<long>{}).x + 1;  // the text's ink starts a little further right
}

CZR_String Shorten(const CZR_DrawContext& context, std::string_view text, double width) {
  if (double(WidthOf(context, text)) <= width) return CZR_String(text);
  const auto cutAt = [text](std::size_t length) {
    while (length > 0 && (text[length] & 0xC0) == 0x80) --length;  // not inside a character
    return CZR_String(std::string(text.substr(0, length)) + "…");
  };
  std::size_t fits = 0, tooLong = text.size();
  while (tooLong - fits > 1) {
    const std::size_t middle = (fits + tooLong) / 2;
    if (double(WidthOf(context, cutAt(middle))) <= width) {
      fits = middle;
    } else {
      tooLong = middle;
    }
  }
  return fits == 0 ? CZR_String() : cutAt(fits);
}

}  // namespace

void ZR_DrawLabel(CZR_DrawContext& context, std::string_view text, const CZR_DoubleRect& rect, const DrawColor& color,
                  bool isBold) {
  constexpr double kCapitals = 0.72;  // the height of capital letters, as a part of the font's size
  CZR_FontInfo font = ZR_GetTheme().font;
  font.SetBold(isBold);
  context.Save();
  context.SelectFont(font);
  context.SetColor(color);
  context.DrawText(Shorten(context, text, rect.Width()), rect.left,
                   std::round(rect.Center().y + double(font.size) * kCapitals / 2));
  context.Restore();
}

long ZR_MeasureLabel(std::string_view text) {
  CZR_DrawContext context;
  context.CreateSurface(1, 1, SurfaceKind::Mask);
  context.SelectFont(ZR_GetTheme().font);
  return WidthOf(context, text);
}

void ZR_AddRoundRect(CZR_DrawContext& context, const CZR_DoubleRect& rect, double radius) {
  const auto [left, top, right, bottom] = rect;
  const double r = std::min({radius, rect.Width() / 2, rect.Height() / 2}), k = r * 0.448;  // k: of a quarter circle
  context.MoveTo(left + r, top);
  context.LineTo(right - r, top);
  context.CurveTo(right - k, top, right, top + k, right, top + r);
  context.LineTo(right, bottom - r);
  context.CurveTo(right, bottom - k, right - k, bottom, right - r, bottom);
  context.LineTo(left + r, bottom);
  context.CurveTo(left + k, bottom, left, bottom - k, left, bottom - r);
  context.LineTo(left, top + r);
  context.CurveTo(left, top + k, left + k, top, left + r, top);
  context.ClosePath();
}
