// Lines whose width is seen: a logo's ring, a pinstripe, the black edge of a white flame. A cutter would follow their
// middle.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectPtr.h"
#include "geometry/PageUnits.h"

inline constexpr double kThickLine = kUnitsPerInch / 25.4;  // units: 1 mm

bool ZR_HasThickLine(const CZR_VyrnObject& object);  // around its fill, too

// Gives those of a job's objects whose thick line is seen as an area. An area with a thick line in its own color
// counts, too, as it is seen larger than its cut. Left out are:
// - lines in the color of what they lie on: a black line on a black lantern is a slit
// - lines for another tool than those that cut the edges of pieces: they may be folds
std::vector<CZR_VyrnObject*> ZR_FindThickLines(std::span<CZR_VyrnObject* const> objects);

// Weld leaves the ends of thin lines that reach past the middle of a thick outline. Nobody sees them under it. Objects
// that have open lines which lie wholly under their own thick outline are replaced by copies without them. These are
// added to `made`.
void ZR_LeaveOutCoveredEnds(std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made);
