// Palettes from octrees: each node is a cube of colours, its children are eighths of it.
#pragma once

#include "draw/Image.h"

class CZR_VyrnProgress;

// Of pictures with 32 bits a pixel; empty only when it is cancelled.
std::vector<ZR_RGBA> ZR_PruneToPalette(const CZR_Image& image, long colors, const CZR_VyrnProgress* progress);
std::vector<ZR_RGBA> ZR_MergeToPalette(const CZR_Image& image, long colors);
