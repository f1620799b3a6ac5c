// How menus and lists show a font. Outlines are filled, since a damaged letter would end cairo's painting of texts.
#pragma once

#include "core/color/Color.h"
#include "text/VyrnFontRef.h"

class CZR_DrawContext;

// Those words, or ten letters, from the left, in a font of that part of the rectangle's height, and within its width.
void ZR_DrawFontSample(CZR_DrawContext& context, const CZR_VyrnFontRef& font, const CZR_Rect& rect,
                       const CZR_Color& color, double size = 0.6, std::u16string_view words = {});
