// What changes several attributes at once, and the data ids of an object.
#include <algorithm>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/TreeDrawing.h"

void CZR_VyrnObject::SwapFillAndStroke() {
  if (IsGroup()) {
    for (const ObjectPtr& child : ZR_GetShownMembers(*this)) child->SwapFillAndStroke();
    return;
  }
  const bool filled = GetFillType().value != FillType::None, stroked = GetStrokeType().value != StrokeType::None;
  const CZR_Color fill = GetOwn(Attributes::FillColor), stroke = GetOwn(Attributes::StrokeColor);
  SetStrokeType(filled ? StrokeType::Color : StrokeType::None);
  if (filled) SetStrokeColor(fill);
  SetFillType(stroked ? FillType::Color : FillType::None);
  if (stroked) SetFillColor(stroke);
}

void CZR_VyrnObject::ScaleStrokeWidth(double factor) {
  if (!(factor > 0)) return;
  for (const ObjectPtr& child : m_children) child->ScaleStrokeWidth(factor);
  if (!IsGroup()) SetStrokeWidth(GetOwn(Attributes::StrokeWidth) * factor);
}

void CZR_VyrnObject::SetCutIfDraw() {
  Walk([](CZR_VyrnObject& object) {
    if (object.GetOwn(Attributes::CutDrawType) == CutDrawType::Draw) object.SetCutDrawType(CutDrawType::Cut);
  });
}

std::span<const std::uint32_t> CZR_VyrnObject::GetDataIds(DataIds list) const {
  if (!m_extras) return {};
  return m_extras->dataIds[std::size_t(list)];
}

void CZR_VyrnObject::SetDataIds(std::vector<std::uint32_t> ids, DataIds list) {
  if (m_extras || !ids.empty()) NeedExtras().dataIds[std::size_t(list)] = std::move(ids);
}

bool CZR_VyrnObject::HasDataIds(DataIds list) const {
  if (!GetDataIds(list).empty()) return true;
  return std::ranges::any_of(m_children, [list](const ObjectPtr& child) { return child->HasDataIds(list); });
}

void CZR_VyrnObject::AddDataId(std::uint32_t id, bool keepOthers, DataIds list) {
  if (id == 0) return;
  if (IsGroup() && !IsText()) {
    for (const ObjectPtr& child : m_children) child->AddDataId(id, keepOthers, list);
    return;
  }
  std::vector<std::uint32_t>& ids = NeedExtras().dataIds[std::size_t(list)];
  if (!keepOthers) ids.clear();
  if (!std::ranges::count(ids, id)) ids.push_back(id);
}

void CZR_VyrnObject::CollectDataIds(std::vector<std::uint32_t>& ids, DataIds list, bool recursive) const {
  if (recursive) {
    for (const ObjectPtr& child : m_children) child->CollectDataIds(ids, list, true);
  }
  const std::span<const std::uint32_t> own = GetDataIds(list);
  ids.insert(ids.end(), own.begin(), own.end());
}

void CZR_VyrnObject::MergeDataIds(const CZR_VyrnObject& other) {
  for (const DataIds list : {DataIds::First, DataIds::Second}) {
    const std::span<const std::uint32_t> more = other.GetDataIds(list);
    if (more.empty()) continue;
    std::vector<std::uint32_t>& ids = NeedExtras().dataIds[std::size_t(list)];
    ids.insert(ids.end(), more.begin(), more.end());
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
  }
}
