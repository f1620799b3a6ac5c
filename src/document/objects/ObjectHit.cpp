// What lies at a point, in an area or under a path.
#include <algorithm>
#include <cmath>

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
  return path.Flatten({.step = std::min(box.Width(), box.Height()) < 10 ? 1.0 : 5.0});
}

bool HasCornerIn(const std::vector<Point>& corners, const std::vector<Point>& polygon) {
  return std::ranges::any_of(corners, [&](Point at) { return ZR_PolygonContains(polygon, at); });
}

}  // namespace

bool CZR_VyrnObject::HitTestPoint(Point at, Point tolerance) const {
  const CZR_DoubleRect& box = ZR_IsClipping(*this) ? GetBounds() : GetVisualBounds();
  if (IsEmpty()) return false;  // or it would be hit at the origin
  at = at * kUnitsPerInch;
  return IsWithin(at.x, box.left, box.right, tolerance.x) && IsWithin(at.y, box.top, box.bottom, tolerance.y);
}

CZR_VyrnObject* CZR_VyrnObject::FindObjectAt(Point at, Point tolerance) {
  for (const ObjectPtr& child : m_children) {
    if (CZR_VyrnObject* found = child->FindObjectAt(at, tolerance)) return found;
  }
  return HitTestPoint(at, tolerance) ? this : nullptr;
}

bool CZR_VyrnObject::HitTestPaths(Point at, double tolerance) const {
  if (IsGroup()) {
    return std::ranges::any_of(m_children, [&](const ObjectPtr& child) { return child->HitTestPaths(at, tolerance); });
  }
  PathHitFlags how = IsBlackout() ? PathHitFlags::SkipInner : PathHitFlags::None;
  if (!HasVisibleFill()) how |= PathHitFlags::OutlineOnly;
  if (FillsByWinding(RenderFlags::Style)) how |= PathHitFlags::Winding;
  if (GetOwn(Attributes::FillsOpen)) how |= PathHitFlags::OpenFilled;
  return GetRenderPathList(RenderFlags::Style).HitTest(at * kUnitsPerInch, tolerance, how);
}

bool CZR_VyrnObject::IsPickedAt(Point at, double tolerance) const {
  return IsVisible() && !IsLocked() && HitTestPoint(at, {tolerance, tolerance}) && HitTestPaths(at, tolerance);
}

bool CZR_VyrnObject::IsInsideRect(const CZR_DoubleRect& rect, PickFlags flags) const {
  const CZR_DoubleRect area = ToUnits(rect), &box = GetBounds();
  if (HasAny(flags, PickFlags::Touching)) return area.Overlaps(box);
  return box.left >= area.left && box.right < area.right && box.top >= area.top && box.bottom < area.bottom;
}

bool CZR_VyrnObject::IsCrossedBy(Point from, Point to) const {
  const auto [left, top, right, bottom] = GetBounds();
  const Point corners[] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
  from = from * kUnitsPerInch;
  to = to * kUnitsPerInch;
  for (int i = 0; i < 4; ++i) {
    if (ZR_SegmentsTouch(from, to, corners[i], corners[(i + 1) % 4])) return true;
  }
  return GetBounds().Contains(from);
}

bool CZR_VyrnObject::IntersectsPath(const CZR_VyrnPath& path, PickFlags flags) const {
  const CZR_DoubleRect& area = path.GetCurveBounds();
  const bool touching = HasAny(flags, PickFlags::Touching);
  if (touching ? !area.Overlaps(GetBounds()) : !area.Contains(GetBounds())) return false;
  if (IsGroup()) {
    return std::ranges::any_of(m_children, [&](const ObjectPtr& child) { return child->IntersectsPath(path, flags); });
  }
  return std::ranges::any_of(GetRenderPathList(RenderFlags::Style).GetPaths(), [&](const auto& own) {
    if (own->kind == PathKind::Inner) return false;
    return touching ? path.IntersectsPath(*own) : path.ContainsPath(*own);
  });
}

bool CZR_VyrnObject::OverlapsObject(const CZR_VyrnPath& path) const {
  if (!path.GetCurveBounds().Overlaps(GetBounds())) return false;
  if (IsGroup()) {
    return std::ranges::any_of(m_children, [&](const ObjectPtr& child) { return child->OverlapsObject(path); });
  }
  const std::vector<Point> area = ToPolygon(path);
  return std::ranges::any_of(GetRenderPathList(RenderFlags::Style).GetPaths(), [&](const auto& own) {
    if (own->kind == PathKind::Inner) return false;
    const std::vector<Point> polygon = ToPolygon(*own);
    return HasCornerIn(polygon, area) || HasCornerIn(area, polygon);
  });
}

bool CZR_VyrnObject::PathsInside(const CZR_VyrnObject& other) const {
  if (!GetBounds().Contains(other.GetBounds())) return false;
  bool tested = false;
  for (const auto& outer : GetRenderPathList(RenderFlags::Style).GetPaths()) {
    for (const auto& inner : other.GetRenderPathList(RenderFlags::Style).GetPaths()) {
      if (outer->kind == PathKind::Inner || inner->kind == PathKind::Inner) continue;
      if (!outer->ContainsPath(*inner)) return false;
      tested = true;
    }
  }
  return tested;
}
