// What lies at a point, in an area or under a path.
#pragma once

#include "document/objects/ObjectFlags.h"
#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPath;

// Points and areas are in inches, and an area's sides may be in any order; tolerances are in units.
bool ZR_HitTestPoint(const CZR_VyrnObject& object, Point at, Point tolerance);       // true: within its box
CZR_VyrnObject* ZR_FindObjectAt(CZR_VyrnObject& object, Point at, Point tolerance);  // the backmost; members first
// True: the point is on the fill or on the line, however thick that is; or near the outline of an object without fill.
bool ZR_HitTestPaths(const CZR_VyrnObject& object, Point at, double tolerance);
// True: the object's fill, or that which its outline would have, is there. Groups and pictures count as their boxes.
// Many threads may ask at once: no marks are made, as ZR_HitTestPaths may do.
bool ZR_IsFilledAt(const CZR_VyrnObject& object, Point units, RenderFlags flags);
bool ZR_IsPickedAt(const CZR_VyrnObject& object, Point at, double tolerance);  // visible, unlocked and hit
bool ZR_IsInsideRect(const CZR_VyrnObject& object, const CZR_DoubleRect& rect, PickFlags flags);
bool ZR_IsCrossedBy(const CZR_VyrnObject& object, Point from, Point to);  // true: a line crosses its box
bool ZR_IntersectsPath(const CZR_VyrnObject& object, const CZR_VyrnPath& path, PickFlags flags);
bool ZR_OverlapsObject(const CZR_VyrnObject& object, const CZR_VyrnPath& path);  // true: the areas overlap
bool ZR_PathsInside(const CZR_VyrnObject& object, const CZR_VyrnObject& other);  // true: `other` lies inside
