// The outline of the solid that objects make when they are pushed back: front and sides are painted, and traced.
#pragma once

#include "effects/Shadows.h"

struct CZR_VyrnFxExtrudeParams {
  double pointX = 1, pointY = 1;  // inches aside for each inch of length, or the vanishing point
  double depth = 1;               // the dialog's z, which changes nothing
  double length = 0.5;            // inches: how far back
  bool relativeToCenter = false;  // in perspective: the point counts from the middle of the objects
  bool mergeWithSource = false;   // the objects' own area is cut out
  bool outlineOnly = false;
  CZR_Color color{0.5, 0.5, 0.5};
};

PointMap ZR_MakeProjection(const CZR_VyrnFxExtrudeParams& params, const CZR_DoubleRect& box);  // onto the back
Backdrop ZR_MakeBackdrop(const CZR_VyrnFxExtrudeParams& params, Foreground& foreground, Purpose purpose);
