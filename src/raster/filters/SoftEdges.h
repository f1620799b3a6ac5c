// Removes lines from quantised pictures that the original does not have.
#pragma once

#include "raster/filters/Quantize.h"

// Between two areas that run softly into each other, quantising may leave a line in a third colour. Its pixels go to
// one of the two sides. Lines that have a colour of their own in the image stay. The map must be that of the image.
void ZR_SettleSoftEdges(const CZR_Image& image, CZR_PaletteIndexMap& map, const CZR_VyrnProgress* progress = nullptr);
