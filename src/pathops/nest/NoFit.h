// Where one polygon must not be put, lest it overlap another.
#pragma once

#include "pathops/ClipperBridge.h"

// The shifts of the moving polygon at which the two overlap, as one polygon without its holes. All three run the
// positive way round. Empty: it has failed.
IntPolygon ZR_NoFitPolygon(const IntPolygon& fixed, const IntPolygon& moving);
