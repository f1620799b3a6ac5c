// Lines whose width is seen: a logo's ring, a pinstripe, the black edge of a white flame. A cutter would follow their
// middle.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectPtr.h"
#include "geometry/PageUnits.h"

inline constexpr double kThickLine = kUnitsPerInch / 25.4;  // units: 1 mm

bool ZR_HasThickLine(const CZR_VyrnObject& object);  // around its fill, too

// Of a job's objects those with a thick line, in another color than what they lie on: a slit in a lantern is
// as black as that. A disc with a line of its own color is seen larger than its cut. What another tool cuts than the
// edges of pieces is a fold, say.
std::vector<CZR_VyrnObject*> ZR_FindThickLines(std::span<CZR_VyrnObject* const> objects);
