// Quantised pictures without the lines that no original has.
#pragma once

#include "raster/filters/Quantize.h"

// Where one area runs softly into another, the pixels between them may be nearest to a third colour: they go to one of
// the two sides. Lines that are a colour of their own stay. The map is that of the image.
void ZR_SettleSoftEdges(const CZR_Image& image, CZR_PaletteIndexMap& map, const CZR_VyrnProgress* progress = nullptr);
