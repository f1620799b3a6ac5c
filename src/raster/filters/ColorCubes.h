// Palettes from octrees: each node is a cube of colours, its children are eighths of it.
#pragma once

#include "draw/Image.h"

// Of pictures with 32 bits a pixel; not empty.
std::vector<ZR_RGBA> ZR_PruneToPalette(const CZR_Image& image, long colors);
std::vector<ZR_RGBA> ZR_MergeToPalette(const CZR_Image& image, long colors);
