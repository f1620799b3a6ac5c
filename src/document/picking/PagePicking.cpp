// What lies at a point, in an area or under a path.
#include <algorithm>

#include "document/VyrnPage.h"
#include "document/objects/ObjectHit.h"
#include "document/objects/VyrnObject.h"
#include "document/picking/NearInk.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

// Takes the point in inches but the tolerance in units, and gives a box in units for the index.
static CZR_DoubleRect Around(Point at, Point tolerance) {
  at = at * kUnitsPerInch;
  // One unit is added, so that a line without any width can still be hit.
  return {at.x - tolerance.x - 1, at.y - tolerance.y - 1, at.x + tolerance.x + 1, at.y + tolerance.y + 1};
}

static CZR_DoubleRect BoxOf(Point a, Point b) { return ZR_ScaledBox(ZR_BoxBetween(a, b), kUnitsPerInch); }

CZR_VyrnObject* CZR_VyrnPage::FindTopObjectAt(Point at, Point tolerance) {
  // The index gives objects from the front, so the first one that passes the hit test is the top
  // one. Its boxes only narrow the choice.
  for (CZR_VyrnObject* object : m_pickIndex.FindInArea(*m_root, Around(at, tolerance))) {
    if (ZR_HitTestPoint(*object, at, tolerance)) return object;
  }
  return nullptr;
}

// The front object at a point. A click between the letters of a text, or inside an O, means the text, and not the plate
// that it lies on.
static CZR_VyrnObject* FindFront(std::span<CZR_VyrnObject* const> all, Point at, double tolerance) {
  const auto isPicked = [&](const CZR_VyrnObject* object) { return ZR_IsPickedAt(*object, at, tolerance); };
  const auto picked = std::ranges::find_if(all, isPicked);
  if (picked == all.end()) return nullptr;
  const auto isTextOnIt = [&](const CZR_VyrnObject* object) {
    return object->IsText() && (*picked)->GetBounds().Contains(object->GetBounds()) &&
           ZR_IsNearInk(*object, at, tolerance);
  };
  // The search ends at the picked object, so only texts in front of it can win. If there is none,
  // find_if returns that end, which is the picked object itself. This needs a list sorted from the
  // front.
  return *std::find_if(all.begin(), picked, isTextOnIt);
}

CZR_VyrnObject* CZR_VyrnPage::FindObjectAtPoint(Point at, double tolerance) {
  const auto findFirst = [](std::span<CZR_VyrnObject* const> objects, auto test) {
    const auto found = std::ranges::find_if(objects, test);
    return found == objects.end() ? nullptr : *found;
  };
  const auto selected = m_selection.GetObjects();
  const std::vector<CZR_VyrnObject*> all = m_pickIndex.FindInArea(*m_root, Around(at, {tolerance, tolerance}));
  const auto isPicked = [&](const CZR_VyrnObject* object) { return ZR_IsPickedAt(*object, at, tolerance); };
  const auto isNear = [&](const CZR_VyrnObject* object) { return ZR_IsNearInk(*object, at, tolerance); };
  // The order of these passes decides who wins. A selected object that is hit comes before
  // anything that covers it. Outlines that are merely near count only after both passes for direct
  // hits, so a neighbour's outline does not take a click from the shape under it. The last pass
  // gives selected objects one more chance, with no tolerance.
  if (CZR_VyrnObject* const object = findFirst(selected, isPicked)) return object;
  if (CZR_VyrnObject* const object = FindFront(all, at, tolerance)) return object;
  if (CZR_VyrnObject* const object = findFirst(selected, isNear)) return object;
  if (CZR_VyrnObject* const object = findFirst(all, isNear)) return object;
  return findFirst(selected, [at](const CZR_VyrnObject* object) { return ZR_HitTestPoint(*object, at, {}); });
}

// Adds all objects at once, as each addition tells of a change.
template <class Test>
static void AddThose(CZR_VyrnSelection& list, std::vector<CZR_VyrnObject*> objects, Test test) {
  std::erase_if(objects, [&test](const CZR_VyrnObject* object) { return !test(*object); });
  list.Add(objects);
}

void CZR_VyrnPage::SelectObjectsInArea(CZR_VyrnSelection& list, const CZR_DoubleRect& area, PickFlags flags) {
  // The index works in units, while the test of each object gets the area as it came, in inches.
  const CZR_DoubleRect box = BoxOf({area.left, area.top}, {area.right, area.bottom});
  AddThose(list, m_pickIndex.FindInArea(*m_root, box),
           [&](const CZR_VyrnObject& object) { return ZR_IsInsideRect(object, area, flags); });
}

void CZR_VyrnPage::SelectObjectsOnSegment(CZR_VyrnSelection& list, Point from, Point to) {
  // The box of a slanted segment covers far more than the segment itself, so the crossing test has
  // to sort out the rest.
  AddThose(list, m_pickIndex.FindInArea(*m_root, BoxOf(from, to)),
           [&](const CZR_VyrnObject& object) { return ZR_IsCrossedBy(object, from, to); });
}

void CZR_VyrnPage::SelectObjectsTouchingPath(CZR_VyrnSelection& list, const CZR_VyrnPath& path, PickFlags flags) {
  // Unlike an area or a segment, the path is already in units, so its bounds go to the index
  // unscaled.
  AddThose(list, m_pickIndex.FindInArea(*m_root, path.GetCurveBounds()),
           [&](const CZR_VyrnObject& object) { return ZR_IntersectsPath(object, path, flags); });
}
