// What self-drawn views take of the desktop, so that they look like the widgets around them.
#pragma once

#include <string_view>

#include "draw/DrawContext.h"
#include "geometry/Boxes.h"

struct Theme {
  Rgb window{}, base{};     // behind controls; behind lists and typed text
  Rgb recess{};             // behind tabs and headings: a little off the window
  Rgb text{}, faintText{};  // faint: greyed, or of little weight
  Rgb line{};
  Rgb accent{}, selection{};  // selection: pale enough for the usual text
  CZR_FontInfo font{};
};
Theme ZR_GetTheme();  // as the desktop is now; the bodies of this and ZR_DrawThemedIcon are in ui/qt/

// An icon of res/icons/, whose ink is light on a dark desktop.
void ZR_DrawThemedIcon(CZR_DrawContext& context, std::string_view name, const CZR_DoubleRect& rect, double opacity = 1);

// One line in the desktop's font, halfway down the rectangle. What does not fit ends in an ellipsis.
void ZR_DrawLabel(CZR_DrawContext& context, std::string_view text, const CZR_DoubleRect& rect, const DrawColor& color,
                  bool isBold = false);
long ZR_MeasureLabel(std::string_view text);

void ZR_AddRoundRect(CZR_DrawContext& context, const CZR_DoubleRect& rect, double radius);  // adds it to the path

constexpr CZR_DoubleRect ZR_SquareAround(Point center, double side) {
  return ZR_Inset({center.x, center.y, center.x, center.y}, -side / 2);
}
