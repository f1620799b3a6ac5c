// Makes palettes by octrees: each node is a cube of colours, and its children are the eighths of that cube.
#pragma once

#include "draw/Image.h"

class CZR_VyrnProgress;

// The picture must have 32 bits a pixel. Empty: it was cancelled.
std::vector<ZR_RGBA> ZR_PruneToPalette(const CZR_Image& image, long colors, const CZR_VyrnProgress* progress);
std::vector<ZR_RGBA> ZR_MergeToPalette(const CZR_Image& image, long colors);
