// Makes small filled shapes and letters easy to click: a click beside them finds them, too.
#pragma once

#include "geometry/Point.h"

class CZR_VyrnObject;

// True if an outline of a visible and unlocked object, filled or not, is within reach. The point is in
// inches, the reach in units.
bool ZR_IsNearInk(const CZR_VyrnObject& object, Point at, double reach);
