// The outlines of the shapes that are dragged out, in units. Each adds one sub-path, or none when there is nothing.
#pragma once

#include "geometry/Point.h"

class CZR_VyrnPathList;

void ZR_AddTriangle(CZR_VyrnPathList& outline, const CZR_DoubleRect& box);

// The first corner points in the direction of the drag, from `center` to `corner`. These tools have always moved the
// outline then, so that its box begins where that of the circle through `corner` does: a triangle, which is smaller
// than its circle, does not lie about `center`.
void ZR_AddPolygon(CZR_VyrnPathList& outline, Point center, Point corner, long corners);
void ZR_AddStar(CZR_VyrnPathList& outline, Point center, Point corner, long points, double innerShare);

struct Spiral {
  double turns = 3;
  double divergence = 1;  // above 1 the turns lie ever further apart, below it ever closer
  double innerRadius = 0;
  bool isClockwise = true;
};
// An open line: smooth, of few curves, or else with a corner at each degree.
void ZR_AddSpiral(CZR_VyrnPathList& outline, Point center, Point end, const Spiral& spiral, bool smooth);

// An arrow as wide and as long as the drag, with its tip where the drag began.
void ZR_AddArrow(CZR_VyrnPathList& outline, Point tip, Point to);
