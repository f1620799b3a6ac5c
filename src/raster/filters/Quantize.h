// A picture of any depth in at most so many colours, 1 to 256.
#pragma once

#include "draw/Image.h"

class CZR_VyrnProgress;

struct CZR_PaletteIndexMap {
  static constexpr std::int16_t kNone = -1;  // a pixel that is not opaque

  std::vector<ZR_RGBA> palette{};       // from dark to bright
  std::vector<std::int16_t> indices{};  // row by row
};

// The rarest colours, and the most similar ones, go first. Blurring keeps noise out of the palette. Empty when it
// is cancelled.
CZR_PaletteIndexMap ZR_QuantizeImage(const CZR_Image& image, int colors, bool blur,
                                     const CZR_VyrnProgress* progress = nullptr);
// The same as a filter: blurred, as 24 bits a pixel with its palette. What is not
// opaque has ZR_FindFreeColor's colour, and then HasAlpha is true.
CZR_Image ZR_Quantize(const CZR_Image& image, int colors = 5);
// By a simpler rule: the rarest go first, and alpha does not count.
CZR_Image ZR_QuantizeSimple(const CZR_Image& image, int colors = 5);

ZR_RGBA ZR_FindFreeColor(std::span<const ZR_RGBA> palette);  // in each channel the lowest value that no entry has
