// Reduces a picture of any depth to a number of colours, 1 to 256.
#pragma once

#include "draw/Image.h"

class CZR_VyrnProgress;

struct CZR_PaletteIndexMap {
  static constexpr std::int16_t kNone = -1;  // for a pixel that is not opaque

  std::vector<ZR_RGBA> palette{};       // from dark to bright
  std::vector<std::int16_t> indices{};  // row by row
};

// Keeps the colours whose loss would change the picture most: a colour goes if few pixels have it, or if another one is
// like it. Blurring keeps noise out of the palette. Empty: it was cancelled.
CZR_PaletteIndexMap ZR_QuantizeImage(const CZR_Image& image, int colors, bool blur,
                                     const CZR_VyrnProgress* progress = nullptr);
// The same as a filter: blurs the picture, and gives 24 bits a pixel with the palette. Pixels that are not opaque get
// ZR_FindFreeColor's colour, and HasAlpha is true.
CZR_Image ZR_Quantize(const CZR_Image& image, int colors = 5);
// Keeps the colours of most pixels, however alike they are. Alpha does not count.
CZR_Image ZR_QuantizeSimple(const CZR_Image& image, int colors = 5);

ZR_RGBA ZR_FindFreeColor(std::span<const ZR_RGBA> palette);  // each channel has the lowest value that no entry has
