// Where parallel lines run inside an outline.
#pragma once

#include "geometry/Matrix.h"

class CZR_VyrnObject;

struct Stretch {
  double from, to;  // x, the smaller one first
};

// For each of the heights, which ascend, the stretches of the level line there, from left to right. The closed
// sub-paths are taken through the matrix, and fill by the even-odd rule.
std::vector<std::vector<Stretch>> ZR_FindStretches(const CZR_VyrnObject& outline, const CZR_Matrix& matrix,
                                                   std::span<const double> heights);

// Through all nodes and handles of what is drawn: a little more than its length, and quickly found.
double ZR_EstimateLength(const CZR_VyrnObject& object);
