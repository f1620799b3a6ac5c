// What an object is for the knife by its look: an area, a line, or neither. SeenShapes.h finds what is seen of these.
#pragma once

#include <optional>

class CZR_VyrnObject;

bool ZR_IsDrawn(const CZR_VyrnObject& object);  // set to "Draw": a pen takes it

bool ZR_IsCutArea(const CZR_VyrnObject& object);  // a filled shape, also where an effect has made it a lattice
bool ZR_IsCutLine(const CZR_VyrnObject& object);  // an outline that is no such area; dashes are folds, and none
// The same, also of what a pen draws.
bool ZR_IsSeenArea(const CZR_VyrnObject& object);
bool ZR_IsSeenLine(const CZR_VyrnObject& object);

bool ZR_HasOpenSide(const CZR_VyrnObject& area);  // it is filled beyond the ends of its line, as files may have it

bool ZR_IsOpaque(const CZR_VyrnObject& area);
// 0xFFBBGGRR. None for what shows through, or is a gradient.
std::optional<unsigned> ZR_GetOnlyColor(const CZR_VyrnObject& area);
// In another colour than its fill, so that it is seen on any ground.
bool ZR_HasLineOfItsOwn(const CZR_VyrnObject& area);
// Whether an outline turns to the same side all around, as a circle or a rectangle: such a one never crosses itself.
bool ZR_IsConvex(const CZR_VyrnObject& shape);
