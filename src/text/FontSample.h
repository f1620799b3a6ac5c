// Draws a font's sample in menus and lists. It fills outlines, since a damaged letter would end
// cairo's painting of texts.
#pragma once

#include "core/color/Color.h"
#include "text/VyrnFontRef.h"

class CZR_DrawContext;

// Draws `words`, or ten letters, from the left. `size` is the letters' part of the rectangle's height; what is wider
// than the rectangle is cut off.
void ZR_DrawFontSample(CZR_DrawContext& context, const CZR_VyrnFontRef& font, const CZR_Rect& rect,
                       const CZR_Color& color, double size = 0.6, std::u16string_view words = {});
