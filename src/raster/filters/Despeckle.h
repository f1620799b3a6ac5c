// Small patches of one colour take that of their most similar neighbour: the larger, the more similar it must be.
#pragma once

#include "draw/Image.h"

CZR_Image ZR_Despeckle(CZR_Image image);  // 8 or 24 bits a pixel; others stay
