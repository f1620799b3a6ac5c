// How users read a colour, in lists and names, and SVG files.
#pragma once

#include "core/color/Color.h"

inline CZR_String ZR_NameColor(unsigned packed) {  // "#RRGGBB"
  const ZR_RGBA color(packed);
  return ZR_FormatText("#%02X%02X%02X", color.red, color.green, color.blue);
}
CZR_String ZR_SayColor(const CZR_Color& color);  // "green"; rough, as the colour itself is shown beside the word
