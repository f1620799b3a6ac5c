// Small filled shapes and letters are meant by a click beside them, too.
#pragma once

#include "geometry/Point.h"

class CZR_VyrnObject;

// Some outline of a visible and unlocked object, filled or not, is within reach. Inches, and units for the reach.
bool ZR_IsNearInk(const CZR_VyrnObject& object, Point at, double reach);
