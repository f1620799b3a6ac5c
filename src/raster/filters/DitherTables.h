// The square patterns of ordered dithering.
#pragma once

#include "core/Bytes.h"

enum class DitherPattern : int { Dot, Bayer, Corner, Diagonal };

struct DitherTable {
  long size = 0, levels = 0;  // level 0 is all black, the last level all white
  Bytes order{};              // row by row: the lowest level at which a cell becomes white
};

// Sizes are 2 to 8, and 4, 6, 8 and 10 for the diagonal pattern. Another size gives the nearest table.
DitherTable ZR_GetDitherTable(DitherPattern pattern, long size);
