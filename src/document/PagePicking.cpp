// What lies at a point, in an area or under a path.
#include <algorithm>

#include "document/VyrnPage.h"

// Points reach these functions in inches, while the index is searched in units: 2.5 inches become
// 240.
static constexpr double kUnitsPerInch = 96;

// Only the point is scaled; the tolerance is taken as units already. A point at 2, 1 with a
// tolerance of 3, 3 gives the box 188, 92 to 196, 100.
static CZR_DoubleRect Around(Point at, Point tolerance) {
  at = at * kUnitsPerInch;
  // A unit more: thin objects can still be hit.
  return {at.x - tolerance.x - 1, at.y - tolerance.y - 1, at.x + tolerance.x + 1, at.y + tolerance.y + 1};
}

// The corners may come in any order, as from a drag up or to the left: 3, 1 and 1, 2 give 96, 96
// to 288, 192.
static CZR_DoubleRect BoxOf(Point a, Point b) {
  return {std::min(a.x, b.x) * kUnitsPerInch, std::min(a.y, b.y) * kUnitsPerInch, std::max(a.x, b.x) * kUnitsPerInch,
          std::max(a.y, b.y) * kUnitsPerInch};
}

CZR_VyrnObject* CZR_VyrnPage::FindTopObjectAt(Point at, Point tolerance) {
  // The index only narrows the choice by area. The first object that passes the exact test wins,
  // so the index must return upper objects first.
  for (CZR_VyrnObject* object : m_pickIndex.FindInArea(m_root, Around(at, tolerance))) {
    if (object->HitTestPoint(at, tolerance)) return object;
  }
  return nullptr;
}

// Nothing clears the list here: without a hit it stays as it was.
CZR_VyrnObject* CZR_VyrnPage::SelectObjectAt(CZR_VyrnSelection& list, Point at, Point tolerance, PickFlags flags) {
  for (CZR_VyrnObject* object : m_pickIndex.FindInArea(m_root, Around(at, tolerance))) {
    if (!object->IsPickedAt(at, tolerance, flags)) continue;
    using Adding = CZR_VyrnSelection::Adding;
    list.Add(*object, HasAny(flags, PickFlags::Toggle) ? Adding::Toggle : Adding::None);
    return object;
  }
  return nullptr;
}

// All at once: each addition tells of a change.
template <class Test>
static void AddThose(CZR_VyrnSelection& list, std::vector<CZR_VyrnObject*> objects, Test test) {
  // The vector was passed by value, so it can be filtered in place.
  std::erase_if(objects, [&test](const CZR_VyrnObject* object) { return !test(*object); });
  list.Add(objects);
}

void CZR_VyrnPage::SelectObjectsInArea(CZR_VyrnSelection& list, const CZR_DoubleRect& area, PickFlags flags) {
  const CZR_DoubleRect box = BoxOf({area.left, area.top}, {area.right, area.bottom});
  AddThose(list, m_pickIndex.FindInArea(m_root, box),
           [&](const CZR_VyrnObject& object) { return object.IsInsideRect(area, flags); });
}

void CZR_VyrnPage::SelectObjectsOnSegment(CZR_VyrnSelection& list, Point from, Point to) {
  AddThose(list, m_pickIndex.FindInArea(m_root, BoxOf(from, to)),
           [&](const CZR_VyrnObject& object) { return object.IsCrossedBy(from, to); });
}

void CZR_VyrnPage::SelectObjectsTouchingPath(CZR_VyrnSelection& list, const CZR_VyrnPath& path, PickFlags flags) {
  // The path's bounds go to the index unscaled, unlike the points above.
  AddThose(list, m_pickIndex.FindInArea(m_root, path.GetCurveBounds()),
           [&](const CZR_VyrnObject& object) { return object.IntersectsPath(path, flags); });
}
