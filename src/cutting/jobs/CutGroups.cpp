#include "cutting/jobs/CutGroups.h"

#include <map>

#include "core/text/Ascii.h"
#include "cutting/jobs/InnerFirst.h"
#include "cutting/models/BladePresets.h"
#include "document/objects/VyrnObject.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

bool IsImage(const CZR_VyrnObject* object) { return object->GetKind() == ObjectKind::Image; }
bool IsKey(const CZR_VyrnObject* object) {
  return !IsImage(object) && object->GetCutDrawType().value == CutDrawType::ColorLayerKeyCut;
}

CUT_COLOR_GROUP GroupFor(const CZR_VyrnObject& object, bool byStroke) {
  if (IsImage(&object)) return {CUT_COLOR_GROUP::Images};
  switch (byStroke ? FillType::None : object.GetFillType().value) {
    case FillType::None:
      if (object.GetStrokeType().value == StrokeType::None) return {};
      return {CUT_COLOR_GROUP::Solid, object.GetStrokeColor().value};
    case FillType::Pattern:
      return {.kind = CUT_COLOR_GROUP::Pattern, .fill = object.GetPatternFill().value.get()};
    case FillType::Gradient:
      return {.kind = CUT_COLOR_GROUP::Gradient, .fill = object.GetGradient().value.get()};
    default:
      return {CUT_COLOR_GROUP::Solid, object.GetFillColor().value};
  }
}

}  // namespace

void CUT_COLOR_GROUPS::SetObjects(CutObjects objects, bool innerFirst) {
  m_innerFirst = innerFirst;
  m_objects = std::move(objects);
  groups.clear();
  std::map<std::tuple<int, const void*, unsigned>, std::vector<std::size_t>> alike;  // colours may differ in inks, too
  CutObjects keys;
  for (CZR_VyrnObject* const object : m_objects) {
    if (IsKey(object)) {
      keys.push_back(object);
      continue;
    }
    const CUT_COLOR_GROUP wanted = GroupFor(*object, m_byStroke);
    std::vector<std::size_t>& places = alike[{wanted.kind, wanted.fill, wanted.color.GetRGBValue()}];
    auto place = std::ranges::find_if(places, [&](std::size_t i) { return groups[i].color == wanted.color; });
    if (place == places.end()) {
      place = places.insert(place, groups.size());
      groups.push_back(wanted);
    }
    groups[*place].objects.push_back(object);
  }
  if (innerFirst) ZR_PutInnerFirst(groups, [](const CUT_COLOR_GROUP& group) { return group.objects; });
  for (CUT_COLOR_GROUP& group : groups) group.objects.insert(group.objects.end(), keys.begin(), keys.end());
}

bool CUT_COLOR_GROUPS::SetByStroke(bool byStroke) {
  if (std::exchange(m_byStroke, byStroke) == byStroke) return false;
  SetObjects(m_objects, m_innerFirst);
  return true;
}

std::size_t CUT_COLOR_GROUPS::GetSelectedCount() const {
  return std::size_t(std::ranges::count(groups, true, &CUT_COLOR_GROUP::selected));
}

CutObjects CUT_COLOR_GROUPS::CollectSelectedObjects() const {
  CutObjects all;
  for (const CUT_COLOR_GROUP& group : groups) {
    if (group.selected) all.insert(all.end(), group.objects.begin(), group.objects.end());
  }
  return all;
}

void CUT_MATERIAL_PRESET_GROUP::SetSelected(bool all) {
  selected = all;
  for (Entry& entry : entries) entry.selected = all;
}

CUT_MATERIAL_PRESET_GROUP& CUT_MATERIAL_PRESET_GROUPS::NeedGroup(const Preset& preset, long tool, bool isImageGroup) {
  const auto found = std::ranges::find_if(groups, [&](const auto& group) {
    return group.tool == tool && group.isImageGroup == isImageGroup && group.preset.IsSame(preset);
  });
  if (found != groups.end()) return *found;
  const auto isLater = [&](const auto& group) { return ZR_IsBeforeNoCase(preset.name, group.preset.name); };
  return *groups.insert(std::ranges::find_if(groups, isLater), {preset, tool, isImageGroup});
}

void CUT_MATERIAL_PRESET_GROUPS::SetObjects(const CutObjects& objects, bool innerFirst) {
  const Preset custom[] = {{.name = kCustomPresetNames[Preset::Cut], .type = Preset::Cut, .custom = true},
                           {.name = kCustomPresetNames[Preset::Draw], .type = Preset::Draw, .custom = true}};
  groups.clear();
  CutObjects keys;
  for (CZR_VyrnObject* const object : objects) {
    if (IsKey(object)) {
      keys.push_back(object);
    } else if (IsImage(object)) {
      NeedGroup({}, 0, true).entries.push_back({object});
    } else {
      const CutPresetPtr own = object->GetCutPreset().value;
      const bool draws = object->GetCutDrawType().value == CutDrawType::Draw;
      NeedGroup(own ? *own : custom[draws], object->GetTool().value).entries.push_back({object});
    }
  }
  const auto list = [](const CUT_MATERIAL_PRESET_GROUP& group) {
    CutObjects its;
    for (const CUT_MATERIAL_PRESET_GROUP::Entry& entry : group.entries) its.push_back(entry.object);
    return its;
  };
  if (innerFirst) ZR_PutInnerFirst(groups, list);
  std::ranges::stable_partition(groups, [](const auto& group) { return group.preset.type == Preset::Draw; });
  for (CUT_MATERIAL_PRESET_GROUP& group : groups) {
    if (group.preset.type == Preset::Draw) continue;  // a pen does not weed
    for (CZR_VyrnObject* const key : keys) group.entries.push_back({key});
  }
}

std::size_t CUT_MATERIAL_PRESET_GROUPS::Refile(std::size_t group, std::optional<std::size_t> entry,
                                               const Preset& preset) {
  const auto from = groups.begin() + std::ptrdiff_t(group);
  CUT_MATERIAL_PRESET_GROUP moved{preset, from->tool};
  if (entry) {
    moved.entries = {from->entries[*entry]};
    from->entries.erase(from->entries.begin() + std::ptrdiff_t(*entry));
  } else {
    moved = std::exchange(*from, {});
    moved.preset = preset;
  }
  if (from->entries.empty()) groups.erase(from);

  CUT_MATERIAL_PRESET_GROUP& to = NeedGroup(moved.preset, moved.tool, moved.isImageGroup);
  if (to.entries.empty()) {
    to = std::move(moved);
  } else {
    to.entries.insert(to.entries.end(), moved.entries.begin(), moved.entries.end());
  }
  return std::size_t(&to - groups.data());
}
