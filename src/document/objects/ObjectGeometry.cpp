// Position, size and boxes of objects.
#include <cmath>
#include <optional>
#include <utility>

#include "document/objects/ObjectShaping.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

const CZR_DoubleRect& CZR_VyrnObject::GetBounds() const {
  return IsGroup() ? SettleBounds().bounds : GetRenderPathList(RenderFlags::Style).GetCurveBounds();
}

const CZR_DoubleRect& CZR_VyrnObject::GetVisualBounds() const {
  return IsGroup() ? SettleBounds().visual : GetRenderPathList(RenderFlags::Style).GetNodeBounds();
}

// The box of what a clip or mask leaves of the other members. If that is nothing, it is the box of all members, so that
// the group can still be found.
static CZR_DoubleRect GetClippedBounds(const CZR_VyrnObject& group, const CZR_DoubleRect& ofMembers) {
  std::optional<CZR_DoubleRect> others;
  for (const ObjectPtr& member : ZR_GetShownMembers(group)) {
    if (member->IsEmpty() || !ZR_IsFinite(member->GetVisualBounds())) continue;
    if (!others) others = member->GetBounds();
    others->Include(member->GetBounds());
  }
  const CZR_VyrnObject& front = *group.GetChildren().back();
  if (!others || front.IsEmpty()) return ofMembers;
  const CZR_DoubleRect seen = ZR_Intersect(*others, front.GetBounds());
  return seen.Width() >= 0 && seen.Height() >= 0 ? seen : ofMembers;
}

const CZR_VyrnObject::Boxes& CZR_VyrnObject::SettleBounds() const {
  if (m_boxes && !m_boundsStale) return *m_boxes;
  Boxes boxes;
  bool first = true;
  for (const ObjectPtr& child : m_children) {
    if (child->IsEmpty()) continue;
    if (std::exchange(first, false) || !ZR_IsFinite(boxes.visual)) {
      boxes = {child->GetBounds(), child->GetVisualBounds()};
    } else if (ZR_IsFinite(child->GetVisualBounds())) {  // what has no place counts only when nothing else has one
      boxes.bounds.Include(child->GetBounds());
      boxes.visual.Include(child->GetVisualBounds());
    }
  }
  if (ZR_IsClipping(*this)) boxes.bounds = GetClippedBounds(*this, boxes.bounds);
  m_boundsStale = false;
  if (!m_boxes) m_boxes = std::make_unique<Boxes>();
  *m_boxes = boxes;
  return *m_boxes;
}

void CZR_VyrnObject::OnBoundsChanged() {
  if (IsGroup()) m_boundsStale = true;
  for (CZR_VyrnObject* above = m_parent; above && !above->m_boundsStale; above = above->m_parent) {
    above->m_boundsStale = true;
  }
}

Point CZR_VyrnObject::GetPosition() const {
  const CZR_DoubleRect& box = GetBounds();
  return {box.left / kUnitsPerInch, box.top / kUnitsPerInch};
}

void CZR_VyrnObject::SetPosition(double x, double y) {
  const Point from = GetPosition();
  ZR_Move(*this, x - from.x, y - from.y);
}

Point CZR_VyrnObject::GetCenter() const {
  const Point center = GetBounds().Center();
  return {center.x / kUnitsPerInch, center.y / kUnitsPerInch};
}

Point CZR_VyrnObject::GetSize() const {
  const CZR_DoubleRect& box = GetBounds();
  return {box.Width() / kUnitsPerInch, box.Height() / kUnitsPerInch};
}
