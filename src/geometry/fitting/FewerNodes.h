// Outlines without the nodes that they can do without.
#pragma once

#include "geometry/Segments.h"

// Joins neighboring segments to one line or curve, where that stays within the tolerance. The nodes that are left keep
// their places, and those between curves that meet smoothly their directions.
OutlineSegments ZR_JoinSegments(OutlineSegments outline, bool isClosed, double tolerance);
