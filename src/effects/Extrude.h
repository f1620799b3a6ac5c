// Extrusion: finds the outline of the solid that objects make when they are pushed back. Front and sides are painted,
// and the picture is traced.
#pragma once

#include "effects/Shadows.h"

struct CZR_VyrnFxExtrudeParams {
  double pointX = 1, pointY = 1;  // the vanishing point or, without one, how far back points move aside for an inch
  double depth = 1;               // the dialog's z; it has no effect
  double length = 0.5;            // inches: how far back
  bool relativeToCenter = false;  // true: there is a vanishing point, which counts from the middle of the objects
  bool mergeWithSource = false;   // cuts the objects' own area out
  bool outlineOnly = false;
  CZR_Color color{0.5, 0.5, 0.5};
};

PointMap ZR_MakeProjection(const CZR_VyrnFxExtrudeParams& params, const CZR_DoubleRect& box);  // from front to back
Backdrop ZR_MakeBackdrop(const CZR_VyrnFxExtrudeParams& params, Foreground& foreground, Purpose purpose);
