// Finds where parallel lines run inside an outline, for line fills and rhinestones.
#pragma once

#include "geometry/Matrix.h"

class CZR_VyrnObject;

struct Stretch {
  double from, to;  // x of both ends, the smaller one first
};

// For each height, in ascending order, gives the parts of the level line there that are inside, from left to right. The
// matrix is applied to the outline first; its closed sub-paths fill by the even-odd rule.
std::vector<std::vector<Stretch>> ZR_FindStretches(const CZR_VyrnObject& outline, const CZR_Matrix& matrix,
                                                   std::span<const double> heights);

// A quick estimate, a little too long: the length of the line through all nodes and handles that are drawn.
double ZR_EstimateLength(const CZR_VyrnObject& object);
