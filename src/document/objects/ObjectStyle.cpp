#include "document/objects/ObjectStyle.h"

#include <algorithm>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/TreeDrawing.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "draw/VyrnGradient.h"

void ZR_SwapFillAndStroke(CZR_VyrnObject& object) {
  if (object.IsGroup()) {
    for (const ObjectPtr& child : ZR_GetShownMembers(object)) ZR_SwapFillAndStroke(*child);
    return;
  }
  const bool filled = object.GetFillType().value != FillType::None,
             stroked = object.GetStrokeType().value != StrokeType::None;
  const CZR_Color fill = object.GetOwn(Attributes::FillColor), stroke = object.GetOwn(Attributes::StrokeColor);
  object.SetStrokeType(filled ? StrokeType::Color : StrokeType::None);
  if (filled) object.SetStrokeColor(fill);
  object.SetFillType(stroked ? FillType::Color : FillType::None);
  if (stroked) object.SetFillColor(stroke);
}

void ZR_ScaleStrokeWidth(CZR_VyrnObject& object, double factor, bool all) {
  if (!(factor > 0)) return;
  for (const ObjectPtr& child : object.GetChildren()) ZR_ScaleStrokeWidth(*child, factor, all);
  if (!object.IsGroup() && (all || object.GetOwn(Attributes::ScalesStroke)))
    object.SetStrokeWidth(object.GetOwn(Attributes::StrokeWidth) * factor);
}

void ZR_SetDraw(CZR_VyrnObject& object) { object.SetCutDrawType(CutDrawType::Draw); }

void ZR_SetCutIfDraw(CZR_VyrnObject& object) {
  object.Walk([](CZR_VyrnObject& each) {
    if (each.GetOwn(Attributes::CutDrawType) == CutDrawType::Draw) each.SetCutDrawType(CutDrawType::Cut);
  });
}

bool ZR_AreAncestorsVisible(const CZR_VyrnObject& object) {
  for (const CZR_VyrnObject* above = object.GetParent(); above; above = above->GetParent()) {
    if (above->IsContainer() && !above->IsVisible()) return false;
  }
  return true;
}

// Each object below changes its own state: what was hidden in a group that is being hidden stays so.
void ZR_ToggleVisible(CZR_VyrnObject& object) {
  if (!object.IsRoot()) {
    if (!object.IsVisible() && !ZR_AreAncestorsVisible(object)) return;
    ZR_OnAttributesChange(object);
    object.SetOwn(Attributes::Visible, !object.IsVisible());
    object.SetModified();
  }
  for (const ObjectPtr& child : object.GetChildren()) ZR_ToggleVisible(*child);
}

void ZR_ToggleLocked(CZR_VyrnObject& object) {
  object.Walk([](CZR_VyrnObject& each) {
    if (each.IsRoot()) return;
    ZR_OnAttributesChange(each);
    each.SetOwn(Attributes::Locked, !each.IsLocked());
    each.SetModified();
  });
}

void ZR_ExpandAll(CZR_VyrnObject& object, bool expanded) {
  object.Walk([expanded](CZR_VyrnObject& each) { each.SetExpanded(expanded); });
}

void ZR_FitGradient(CZR_VyrnObject& object, const GradientPtr& gradient, const CZR_DoubleRect* box) {
  for (const ObjectPtr& child : ZR_GetShownMembers(object)) ZR_FitGradient(*child, gradient, box);
  if (object.IsGroup()) return;
  const auto fitted = gradient ? std::make_shared<CZR_VyrnGradient>(*gradient) : nullptr;
  if (fitted) {
    fitted->FitToRect(box ? *box : object.GetBounds());
    ZR_LayGradient(object, *fitted);
  }
  object.SetGradient(fitted);
}

void ZR_SetGradientLine(CZR_VyrnObject& object, Point from, Point to) {
  for (const ObjectPtr& child : ZR_GetShownMembers(object)) ZR_SetGradientLine(*child, from, to);
  const GradientPtr& own = object.GetOwn(Attributes::Gradient);
  if (!own) return;
  const auto laid = std::make_shared<CZR_VyrnGradient>(*own);
  laid->SetGradientLine(from.x, from.y, to.x, to.y);
  ZR_LayGradient(object, *laid);
  object.SetOwn(Attributes::Gradient, laid);
  object.SetModified();
}

// Maps the gradient from the page into the coordinates below the groups above the object.
void ZR_LayGradient(const CZR_VyrnObject& object, CZR_VyrnGradient& gradient) {
  const CZR_Matrix outer = object.GetAncestorMatrix();
  if (outer.IsIdentity()) return;
  gradient.Transform(outer.GetInverse(), true);
  gradient.Transform(outer, false);  // it is still shown where it was
}

std::span<const std::uint32_t> CZR_VyrnObject::GetDataIds(DataIds list) const {
  if (!m_extras) return {};
  return m_extras->dataIds[std::size_t(list)];
}

void CZR_VyrnObject::SetDataIds(std::vector<std::uint32_t> ids, DataIds list) {
  if (m_extras || !ids.empty()) NeedExtras().dataIds[std::size_t(list)] = std::move(ids);
}

bool ZR_HasDataIds(const CZR_VyrnObject& object, DataIds list) {
  if (!object.GetDataIds(list).empty()) return true;
  return std::ranges::any_of(object.GetChildren(),
                             [list](const ObjectPtr& child) { return ZR_HasDataIds(*child, list); });
}

void ZR_AddDataId(CZR_VyrnObject& object, std::uint32_t id, bool keepOthers, DataIds list) {
  if (id == 0) return;
  if (object.IsGroup() && !object.IsText()) {
    for (const ObjectPtr& child : object.GetChildren()) ZR_AddDataId(*child, id, keepOthers, list);
    return;
  }
  std::vector<std::uint32_t> ids;
  if (keepOthers) ids.assign(object.GetDataIds(list).begin(), object.GetDataIds(list).end());
  if (!std::ranges::count(ids, id)) ids.push_back(id);
  object.SetDataIds(std::move(ids), list);
}

void ZR_CollectDataIds(const CZR_VyrnObject& object, std::vector<std::uint32_t>& ids, DataIds list, bool recursive) {
  if (recursive) {
    for (const ObjectPtr& child : object.GetChildren()) ZR_CollectDataIds(*child, ids, list, true);
  }
  const std::span<const std::uint32_t> own = object.GetDataIds(list);
  ids.insert(ids.end(), own.begin(), own.end());
}

void ZR_MergeDataIds(CZR_VyrnObject& object, const CZR_VyrnObject& other) {
  for (const DataIds list : {DataIds::First, DataIds::Second}) {
    const std::span<const std::uint32_t> more = other.GetDataIds(list);
    if (more.empty()) continue;
    const std::span<const std::uint32_t> own = object.GetDataIds(list);
    std::vector<std::uint32_t> ids(own.begin(), own.end());
    ids.insert(ids.end(), more.begin(), more.end());
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    object.SetDataIds(std::move(ids), list);
  }
}
