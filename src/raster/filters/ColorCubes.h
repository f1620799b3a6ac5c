// Makes palettes by octrees: each node is a cube of colours, and its children are the eighths of that cube.
#pragma once

#include "draw/Image.h"

class CZR_VyrnProgress;

// Both take pictures of 32 bits a pixel.

// For ZR_QuantizeImage: keeps the colours whose loss would change the picture most. Empty: it was cancelled.
std::vector<ZR_RGBA> ZR_PruneToPalette(const CZR_Image& image, long colors, const CZR_VyrnProgress* progress);
// For ZR_QuantizeSimple: keeps the colours of most pixels, however alike they are.
std::vector<ZR_RGBA> ZR_MergeToPalette(const CZR_Image& image, long colors);
