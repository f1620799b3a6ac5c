// A bar code as a group of rectangles, without its text and without a quiet zone.
#pragma once

#include "generators/Generated.h"

enum class Symbology : int { Code39, Code128, Ean, Ean128, Upc, UpcE };

struct CZR_VyrnBarCodeSettings {
  Symbology symbology = Symbology::Code128;
  CZR_String text{};
  double width = 1.5, height = 0.5;  // inches
};

Generated ZR_BuildBarcode(const CZR_VyrnBarCodeSettings& settings);
