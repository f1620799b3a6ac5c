#include "document/objects/ObjectHit.h"

#include <algorithm>
#include <cmath>

#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

CZR_DoubleRect ToUnits(const CZR_DoubleRect& inches) {
  const auto [x1, y1, x2, y2] = inches;
  return {std::min(x1, x2) * kUnitsPerInch, std::min(y1, y2) * kUnitsPerInch, std::max(x1, x2) * kUnitsPerInch,
          std::max(y1, y2) * kUnitsPerInch};
}

bool IsWithin(double value, double low, double high, double tolerance) {
  if (value >= low - tolerance && value <= high + tolerance) return true;
  return high - low < 1 && std::abs(value - high) < 1;  // thin objects can still be hit
}

std::vector<Point> ToPolygon(const CZR_VyrnPath& path) {
  const CZR_DoubleRect& box = path.GetNodeBounds();
  const bool isSmall = std::min(box.Width(), box.Height()) < 10;  // units, as the steps
  return path.Flatten({.step = isSmall ? 1.0 : 5.0});
}

bool HasCornerIn(const std::vector<Point>& corners, const std::vector<Point>& polygon) {
  return std::ranges::any_of(corners, [&](Point at) { return ZR_PolygonContains(polygon, at); });
}

template <class Test>
bool AnySeenMember(const CZR_VyrnObject& group, Test test) {
  return std::ranges::any_of(group.GetChildren(),
                             [&](const ObjectPtr& member) { return member->IsVisible() && test(*member); });
}

}  // namespace

bool ZR_HitTestPoint(const CZR_VyrnObject& object, Point at, Point tolerance) {
  const CZR_DoubleRect& box = ZR_IsClipping(object) ? object.GetBounds() : object.GetVisualBounds();
  if (object.IsEmpty()) return false;  // or it would be hit at the origin
  at = at * kUnitsPerInch;
  return IsWithin(at.x, box.left, box.right, tolerance.x) && IsWithin(at.y, box.top, box.bottom, tolerance.y);
}

CZR_VyrnObject* ZR_FindObjectAt(CZR_VyrnObject& object, Point at, Point tolerance) {
  for (const ObjectPtr& child : object.GetChildren()) {
    if (CZR_VyrnObject* found = ZR_FindObjectAt(*child, at, tolerance)) return found;
  }
  return ZR_HitTestPoint(object, at, tolerance) ? &object : nullptr;
}

bool ZR_HitTestPaths(const CZR_VyrnObject& object, Point at, double tolerance) {
  if (object.IsGroup())
    return AnySeenMember(object, [&](const CZR_VyrnObject& member) { return ZR_HitTestPaths(member, at, tolerance); });
  PathHitFlags how = ZR_IsBlackout(object) ? PathHitFlags::SkipInner : PathHitFlags::None;
  if (!ZR_HasVisibleFill(object)) how |= PathHitFlags::OutlineOnly;
  if (ZR_FillsByWinding(object, RenderFlags::Style)) how |= PathHitFlags::Winding;
  if (object.GetOwn(Attributes::FillsOpen)) how |= PathHitFlags::OpenFilled;
  const double halfLine = ZR_HasVisibleStroke(object) ? object.GetOwn(Attributes::StrokeWidth) / 2 : 0;
  const CZR_VyrnPathList& paths = object.GetRenderPathList(RenderFlags::Style);
  at = at * kUnitsPerInch;
  return paths.HitTest(at, tolerance, how) || paths.FindNearestHit(at, halfLine, how);
}

bool ZR_IsFilledAt(const CZR_VyrnObject& object, Point units, RenderFlags flags) {
  if (object.IsGroup() || object.GetKind() == ObjectKind::Image) return true;
  PathHitFlags how = ZR_FillsByWinding(object, flags) ? PathHitFlags::Winding : PathHitFlags::None;
  if (object.GetOwn(Attributes::FillsOpen)) how |= PathHitFlags::OpenFilled;
  return object.GetRenderPathList(flags).HitTest(units, 0, how);
}

bool ZR_IsPickedAt(const CZR_VyrnObject& object, Point at, double tolerance) {
  if (!object.IsVisible() || object.IsLocked()) return false;
  const bool isCutOff = ZR_IsClipping(object) && !ZR_HitTestPoint(object, at, {tolerance, tolerance});
  return !isCutOff && ZR_HitTestPaths(object, at, tolerance);
}

bool ZR_IsInsideRect(const CZR_VyrnObject& object, const CZR_DoubleRect& rect, PickFlags flags) {
  const CZR_DoubleRect area = ToUnits(rect), &box = object.GetBounds();
  if (HasAny(flags, PickFlags::Touching)) return area.Overlaps(box);
  return box.left >= area.left && box.right < area.right && box.top >= area.top && box.bottom < area.bottom;
}

bool ZR_IsCrossedBy(const CZR_VyrnObject& object, Point from, Point to) {
  const auto [left, top, right, bottom] = object.GetBounds();
  const Point corners[] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
  from = from * kUnitsPerInch;
  to = to * kUnitsPerInch;
  for (int i = 0; i < 4; ++i) {
    if (ZR_SegmentsTouch(from, to, corners[i], corners[(i + 1) % 4])) return true;
  }
  return object.GetBounds().Contains(from);
}

bool ZR_IntersectsPath(const CZR_VyrnObject& object, const CZR_VyrnPath& path, PickFlags flags) {
  const CZR_DoubleRect& area = path.GetCurveBounds();
  const bool touching = HasAny(flags, PickFlags::Touching);
  if (touching ? !area.Overlaps(object.GetBounds()) : !area.Contains(object.GetBounds())) return false;
  if (object.IsGroup())
    return AnySeenMember(object, [&](const CZR_VyrnObject& member) { return ZR_IntersectsPath(member, path, flags); });
  return std::ranges::any_of(object.GetRenderPathList(RenderFlags::Style).GetPaths(), [&](const auto& own) {
    if (own->kind == PathKind::Inner) return false;
    return touching ? path.IntersectsPath(*own) : path.ContainsPath(*own);
  });
}

bool ZR_OverlapsObject(const CZR_VyrnObject& object, const CZR_VyrnPath& path) {
  if (!path.GetCurveBounds().Overlaps(object.GetBounds())) return false;
  if (object.IsGroup())
    return AnySeenMember(object, [&](const CZR_VyrnObject& member) { return ZR_OverlapsObject(member, path); });
  const std::vector<Point> area = ToPolygon(path);
  return std::ranges::any_of(object.GetRenderPathList(RenderFlags::Style).GetPaths(), [&](const auto& own) {
    if (own->kind == PathKind::Inner) return false;
    const std::vector<Point> polygon = ToPolygon(*own);
    return HasCornerIn(polygon, area) || HasCornerIn(area, polygon);
  });
}

bool ZR_PathsInside(const CZR_VyrnObject& object, const CZR_VyrnObject& other) {
  if (!object.GetBounds().Contains(other.GetBounds())) return false;
  bool tested = false;
  for (const auto& outer : object.GetRenderPathList(RenderFlags::Style).GetPaths()) {
    for (const auto& inner : other.GetRenderPathList(RenderFlags::Style).GetPaths()) {
      if (outer->kind == PathKind::Inner || inner->kind == PathKind::Inner) continue;
      if (!outer->ContainsPath(*inner)) return false;
      tested = true;
    }
  }
  return tested;
}
