// Gradients have no nodes: where an outline is bent or mirrored, they are moved as it is.
#pragma once

#include <functional>

#include "pathops/Inputs.h"

void ZR_MoveGradient(CZR_VyrnObject& object, const CZR_Matrix& matrix);  // if it has one
// The matrix that comes closest to what a map does to the nodes of an outline.
CZR_Matrix ZR_FitMatrix(const CZR_VyrnPathList& outline, const std::function<Point(Point)>& map);

struct MirrorAxis {
  double Point::*across;  // x: it is vertical
  double at;              // units
  int kept;               // 1: the side where that is larger, else -1
};
// For a shape that was mirrored in one piece. A ramp can only be mirrored along the axis or across it: one that runs
// askew follows the nearer of the two, with the colours that it had on the kept side, and a radial one stays.
void ZR_MirrorGradient(CZR_VyrnObject& object, const MirrorAxis& axis);
