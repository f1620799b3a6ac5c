// A straight cut across outlines. The area of closed ones that are cut is divided; of others, the pieces stay open.
#pragma once

#include "pathops/Inputs.h"

struct KnifeSides {
  ObjectPtr left{}, right{};  // of a level cut: above, below. With the look and name; null: nothing lies there
  std::size_t crossed = 0;    // sub-paths
};
KnifeSides ZR_KnifeSides(const CZR_VyrnObject& leaf, Point from, Point to);  // units

// Each visible, unlocked shape that is crossed becomes a folder with its sides, and so does a group or text with such
// a shape. The ends are in inches. Gives the number of sub-paths that were crossed.
std::size_t ZR_KnifeCut(ObjectSpan objects, Point from, Point to);
