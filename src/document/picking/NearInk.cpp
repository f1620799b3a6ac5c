/*
 * Tests the point against the object as a whole first, then walks its tree for a visible member
 * whose outline is near.
 */
#include "document/picking/NearInk.h"

#include "document/objects/ObjectHit.h"
#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"

bool ZR_IsNearInk(const CZR_VyrnObject& object, Point at, double reach) {
  if (!object.IsVisible() || object.IsLocked() || !ZR_HitTestPoint(object, at, {reach, reach})) return false;
  bool isNear = false;
  object.Walk([&](const CZR_VyrnObject& each) {
    if (isNear || !each.IsVisible()) return false;
    // Groups have no say themselves; the point is scaled to units.
    isNear = !each.IsGroup() && each.GetRenderPathList(RenderFlags::Style).FindNearestHit(at * kUnitsPerInch, reach);
    return !isNear;
  });
  return isNear;
}
