// The element "c", a colour in palettes and among the custom colours: its attribute "m" names the mode, and so magenta
// is "mg".
#pragma once

#include <optional>

#include "core/color/Color.h"

class CZR_XmlElement;

enum class ColorNumbers {
  Fractions,  // 0 to 1: the user's custom colours
  Whole,      // 0 to 255, inks 0 to 100: files of palettes
};

std::optional<CZR_Color> ZR_ReadColorElement(CZR_XmlElement element, ColorNumbers numbers);  // none: no known mode
CZR_String ZR_WriteColorElement(const CZR_Color& color);                                     // in fractions
