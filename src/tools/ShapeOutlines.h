// The outlines of the shapes that are dragged out, in units. Each adds one sub-path, or none when there is nothing.
#pragma once

#include "geometry/Point.h"

class CZR_VyrnPathList;

void ZR_AddTriangle(CZR_VyrnPathList& outline, const CZR_DoubleRect& box);

// The first corner points the way of the drag. Its box, not its middle, is put in place: the top left is the circle's.
void ZR_AddPolygon(CZR_VyrnPathList& outline, Point center, Point corner, long corners);
void ZR_AddStar(CZR_VyrnPathList& outline, Point center, Point corner, long points, double innerShare);

struct Spiral {
  double turns = 3;
  double divergence = 1;  // above 1 the turns lie ever further apart, below it ever closer
  double innerRadius = 0;
  bool isClockwise = true;
};
// Open, of a line for each degree; or, smooth, of few curves.
void ZR_AddSpiral(CZR_VyrnPathList& outline, Point center, Point end, const Spiral& spiral, bool smooth);

// As wide and as long as the drag, with the tip at its start.
void ZR_AddArrow(CZR_VyrnPathList& outline, Point tip, Point to);
