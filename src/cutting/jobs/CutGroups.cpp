#include "cutting/jobs/CutGroups.h"

#include <map>
#include <set>

#include "core/color/AlikeColors.h"
#include "core/color/ColorName.h"
#include "core/text/Ascii.h"
#include "cutting/jobs/FilmOrder.h"
#include "cutting/jobs/InnerFirst.h"
#include "cutting/models/VyrnBladePresetManager.h"
#include "document/objects/VyrnObject.h"
#include "draw/VyrnGradient.h"
#include "generators/VyrnPatternFill.h"
#include "output/Shading.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

bool IsImage(const CZR_VyrnObject* object) { return object->GetKind() == ObjectKind::Image; }
bool IsInEveryGroup(const CZR_VyrnObject* object) { return !IsImage(object) && ZR_IsForAllColors(*object); }

CUT_COLOR_GROUP GroupOf(const CZR_Color& color) {
  return {.kind = CUT_COLOR_GROUP::Solid, .color = color, .names = {ZR_NameColor(color.GetPacked())}};
}

CUT_COLOR_GROUP GroupFor(const CZR_VyrnObject& object, bool byStroke) {
  if (IsImage(&object)) return {CUT_COLOR_GROUP::Images};
  switch (byStroke ? FillType::None : object.GetFillType().value) {
    case FillType::None:
      if (object.GetStrokeType().value == StrokeType::None) return {};
      return GroupOf(object.GetStrokeColor().value);
    case FillType::Pattern:
      return {.kind = CUT_COLOR_GROUP::Pattern, .pattern = CZR_VyrnPatternFill::Of(object)};
    case FillType::Gradient:
      return {.kind = CUT_COLOR_GROUP::Gradient, .gradient = object.GetGradient().value.get()};
    default:
      return GroupOf(object.GetFillColor().value);
  }
}

const void* GetFill(const CUT_COLOR_GROUP& group) {
  return group.gradient ? static_cast<const void*>(group.gradient) : group.pattern;
}

// Whether a group has shapes of that fill. It may lie elsewhere on each shape.
bool Has(const CUT_COLOR_GROUP& group, const CUT_COLOR_GROUP& fill) {
  if (group.kind != fill.kind) return false;
  if (fill.kind == CUT_COLOR_GROUP::Solid) return std::ranges::count(group.names, fill.names[0]) > 0;
  if (group.gradient && fill.gradient)
    return group.gradient->m_nType == fill.gradient->m_nType && group.gradient->GetStops() == fill.gradient->GetStops();
  if (group.pattern && fill.pattern) return group.pattern->GetPicture() == fill.pattern->GetPicture();
  return GetFill(group) == GetFill(fill);
}

CZR_String DescribeLook(const CZR_VyrnGradient& gradient) {
  CZR_String look = gradient.m_nType == CZR_VyrnGradient::kRadial ? "radial" : "linear";
  for (const CZR_VyrnGradientStop& stop : gradient.GetStops()) {
    look += ZR_FormatText(" %s %g %g", ZR_ColorToHexText(stop.m_color.GetPacked()), stop.m_fOffset, stop.m_fOpacity);
  }
  return look;
}

auto FindPlanned(const std::vector<PlannedColor>& colors, const CUT_COLOR_GROUP& group) {
  const auto byLook = group.look.empty() ? colors.end() : std::ranges::find(colors, group.look, &PlannedColor::name);
  return byLook != colors.end() ? byLook : std::ranges::find(colors, group.names[0], &PlannedColor::name);
}

// Gives the name of a group in plans. Patterns and the like have no names of their own: they are numbered, and found
// again while there are as many on the page.
CZR_String NameFor(const CUT_COLOR_GROUP& group, long number, std::size_t count) {
  static constexpr const char* kNames[] = {"none", "", "pattern", "gradient", "images"};
  if (group.kind == CUT_COLOR_GROUP::Solid) return group.names[0];
  return ZR_FormatText("%s %d/%d", kNames[group.kind], number, count);
}

// Gives the preset of an object. If it has none, this is the name and type of a custom entry.
Preset PresetOf(const CZR_VyrnObject& object) {
  if (const CutPresetPtr own = object.GetCutPreset().value) return *own;
  const ToolKind type = object.GetCutDrawType().value == CutDrawType::Draw ? Preset::Draw : Preset::Cut;
  return {.name = kCustomPresetNames[type], .type = type, .custom = true};
}

// The preset as files have it: if it only names one of the cutter's, it has no values, or the plan would differ once it
// is read.
Preset AsPlanned(const Preset& preset) {
  return preset.HasOwnValues() ? preset : Preset{.name = preset.name, .type = preset.type, .locked = preset.locked};
}

// Puts groups into the order that the user has chosen. Groups without a chosen place stay where they are.
template <class Group, class Planned, class Find>
void PutInOrder(std::vector<Group>& groups, const std::vector<Planned>& plan, Find findPlanned) {
  std::vector<std::pair<typename std::vector<Planned>::const_iterator, Group>> placed;
  for (Group& group : groups) {
    const auto planned = findPlanned(group);
    group.isPlaced = planned != plan.end() && planned->isPlaced;
    if (group.isPlaced) placed.emplace_back(planned, std::move(group));
  }
  std::ranges::stable_sort(placed, {}, [](const auto& each) { return each.first; });
  auto next = placed.begin();
  for (Group& group : groups) {
    if (group.isPlaced) group = std::move((next++)->second);
  }
}

// Replaces the part of the plan that is about groups of this page. The rest is about other pages or hidden objects, and
// keeps its place.
template <class Planned, class IsHere>
std::vector<Planned> PutInPlan(std::vector<Planned> chosen, const std::vector<Planned>& plan, IsHere isHere) {
  std::vector<Planned> all;
  auto next = std::make_move_iterator(chosen.begin());
  const auto end = std::make_move_iterator(chosen.end());
  for (const Planned& each : plan) {
    if (!isHere(each)) {
      all.push_back(each);
    } else if (next != end) {
      all.push_back(*next++);
    }
  }
  all.insert(all.end(), next, end);
  return all;
}

// Makes a group for each fill. Objects that belong into every group are put into `shared`.
std::vector<CUT_COLOR_GROUP> DivideByColor(const CutObjects& objects, bool byStroke, CutObjects& shared) {
  std::vector<CUT_COLOR_GROUP> colors;
  std::map<std::tuple<int, const void*, unsigned>, std::size_t> places;  // of the groups, by kind, fill and RGB
  for (CZR_VyrnObject* const object : objects) {
    if (IsInEveryGroup(object)) {
      shared.push_back(object);
      continue;
    }
    CUT_COLOR_GROUP wanted = GroupFor(*object, byStroke);
    const std::tuple key(wanted.kind, GetFill(wanted), wanted.color.GetPacked());
    const auto [place, isNew] = places.try_emplace(key, colors.size());
    if (isNew) colors.push_back(std::move(wanted));
    colors[place->second].objects.push_back(object);
  }
  return colors;
}

// True: nothing shows through what has the group's color.
bool IsOpaque(const CUT_COLOR_GROUP& group, bool byStroke) {
  return std::ranges::all_of(group.objects, [byStroke](const CZR_VyrnObject* object) {
    const bool isLine = byStroke || object->GetFillType().value == FillType::None;
    return (isLine ? object->GetStrokeAlpha() : object->GetFillAlpha()).value == 1;
  });
}

// Gives for each color the lowest place at which it may join another one: that of the last one below it that must stay
// there, as it would cover what now lies on it. One that looks the same covers nothing.
std::vector<std::size_t> FindLowestPlaces(const std::vector<CUT_COLOR_GROUP>& colors,
                                          const std::map<unsigned, unsigned>& alike) {
  const auto findLook = [&](std::size_t i) {
    const auto look = alike.find(colors[i].color.GetPacked());
    return colors[i].kind == CUT_COLOR_GROUP::Solid && look != alike.end() ? std::optional(look->second) : std::nullopt;
  };
  std::vector<std::size_t> lowest(colors.size());
  for (const auto& [later, earlier] : ZR_ListFixed(colors)) {
    if (!findLook(later) || findLook(later) != findLook(earlier)) lowest[later] = std::max(lowest[later], earlier);
  }
  return lowest;
}

// Joins plain colors that nobody tells apart: a ladybird may have spots in four blacks. A faint white shine is seen on
// white spots, and stays apart. So do colors that an earlier plan treats differently, or has another color between, and
// a film that would get below one which must stay below it: brown dots would vanish under the shadow on them.
void JoinAlike(std::vector<CUT_COLOR_GROUP>& colors, bool byStroke, bool areFilms) {
  std::vector<unsigned> opaque;
  for (const CUT_COLOR_GROUP& color : colors) {
    if (color.kind == CUT_COLOR_GROUP::Solid && IsOpaque(color, byStroke)) opaque.push_back(color.color.GetPacked());
  }
  const std::map<unsigned, unsigned> alike = ZR_FindAlike(opaque);
  if (std::ranges::all_of(alike, [](const auto& each) { return each.first == each.second; })) return;
  const std::vector<std::size_t> lowest =
      areFilms ? FindLowestPlaces(colors, alike) : std::vector<std::size_t>(colors.size());
  const auto isBetween = [](const CUT_COLOR_GROUP& each) { return each.isPlaced && !each.objects.empty(); };
  std::map<std::tuple<unsigned, bool, bool, std::map<PlanKey, CZR_String>>, CUT_COLOR_GROUP*> joined;
  for (CUT_COLOR_GROUP& color : colors) {
    const auto first = alike.find(color.color.GetPacked());
    if (color.kind != CUT_COLOR_GROUP::Solid || first == alike.end()) continue;
    CUT_COLOR_GROUP*& group = joined[{first->second, color.selected, color.isPlaced, color.tools}];
    const auto mayJoin = [&] {
      if (std::size_t(group - colors.data()) < lowest[&color - colors.data()]) return false;
      return !color.isPlaced || std::none_of(group + 1, &color, isBetween);
    };
    if (!group || !mayJoin()) {
      group = &color;
      continue;
    }
    group->names.push_back(color.names[0]);
    group->objects.insert(group->objects.end(), color.objects.begin(), color.objects.end());
    color.objects.clear();
  }
  std::erase_if(colors, [](const CUT_COLOR_GROUP& color) { return color.objects.empty(); });
}

// What plans call a shine or a soft shadow that the user wants as a film.
CZR_String NameAsFilm(const CUT_COLOR_GROUP& shading) { return "film " + shading.look; }

void FindShading(std::vector<CUT_COLOR_GROUP>& groups, const CutObjects& objects, const CutPlan& plan) {
  const auto shading = ZR_FindShading(objects);
  for (CUT_COLOR_GROUP& group : groups) {
    const auto isShading = [&shading](const CZR_VyrnObject* object) { return shading.contains(object); };
    if (std::ranges::all_of(group.objects, isShading))
      group.otherTick = std::ranges::count(plan.colors, NameAsFilm(group), &PlannedColor::name) > 0;
  }
}

// False: the user has chosen the order of the page, which counts for groups, too.
bool IsInUsualOrder(const CutPlan& plan) {
  using enum CZR_VyrnCutOrderOptions::Sort;
  return plan.order.sort != BackToFront && plan.order.sort != FrontToBack;
}
bool IsInnerFirst(const CutPlan& plan) { return plan.order.innerFirst && IsInUsualOrder(plan); }

auto IsLayer(const Preset& preset, long tool) {
  return [&preset, tool](const PlannedLayer& each) { return each.tool == tool && each.preset.IsSame(preset); };
}

}  // namespace

bool ZR_IsForAllColors(const CZR_VyrnObject& object) {
  return object.GetCutDrawType().value == CutDrawType::ColorLayerKeyCut;
}

CUT_COLOR_GROUPS::CUT_COLOR_GROUPS(const CutObjects& objects, const CutPlan& plan, bool areFilms)
    : m_byStroke(plan.byStroke) {
  CutObjects shared;
  std::vector<CUT_COLOR_GROUP> colors = DivideByColor(objects, m_byStroke, shared);
  std::map<CUT_COLOR_GROUP::Kind, long> counts, numbers;  // for names like "pattern 2/3"
  for (const CUT_COLOR_GROUP& color : colors) ++counts[color.kind];
  for (CUT_COLOR_GROUP& color : colors) {
    color.names = {NameFor(color, ++numbers[color.kind], counts[color.kind])};
    if (color.gradient) color.look = DescribeLook(*color.gradient);
    if (const auto planned = FindPlanned(plan.colors, color); planned != plan.colors.end()) {
      color.selected = planned->isCut;
      color.tools = planned->tools;
    }
  }
  const auto findPlanned = [&](const CUT_COLOR_GROUP& group) { return FindPlanned(plan.colors, group); };
  PutInOrder(colors, plan.colors, findPlanned);
  JoinAlike(colors, m_byStroke, areFilms);
  groups.reserve(colors.size());
  for (CUT_COLOR_GROUP& color : colors) AddOrJoin(std::move(color));
  // The groups get their usual order; then the one that the user has chosen.
  if (areFilms && IsInUsualOrder(plan)) ZR_PutAsLaid(groups);
  if (IsInnerFirst(plan)) ZR_PutInnerFirst(groups, std::mem_fn(&CUT_COLOR_GROUP::objects), !m_byStroke);
  PutInOrder(groups, plan.colors, findPlanned);
  if (areFilms) FindShading(groups, objects, plan);
  for (CUT_COLOR_GROUP& group : groups) group.objects.insert(group.objects.end(), shared.begin(), shared.end());
}

// Adds a group, or joins it to one that looks the same: copies of a shape have gradients of their own, but are one
// color. They stay apart if an earlier plan treats them differently.
void CUT_COLOR_GROUPS::AddOrJoin(CUT_COLOR_GROUP color) {
  if (!GetFill(color)) return groups.push_back(std::move(color));
  const auto same = std::ranges::find_if(groups, [&color](const CUT_COLOR_GROUP& group) {
    return Has(group, color) && group.selected == color.selected && group.tools == color.tools;
  });
  if (same == groups.end()) return groups.push_back(std::move(color));
  same->names.push_back(color.names[0]);
  same->objects.insert(same->objects.end(), color.objects.begin(), color.objects.end());
}

void CUT_COLOR_GROUPS::SetFilms(bool areFilms) {
  if (std::exchange(m_areFilms, areFilms) == areFilms) return;
  const bool isAnySelected = GetSelectedCount() > 0;
  for (CUT_COLOR_GROUP& group : groups) {
    if (!group.otherTick) continue;
    std::swap(group.selected, *group.otherTick);
    group.selected &= isAnySelected;  // a shine that is alone on its sheet would be cut
  }
}

void CUT_COLOR_GROUPS::SelectAll() {
  for (CUT_COLOR_GROUP& group : groups) group.selected = IsUsual(group);
}

std::size_t CUT_COLOR_GROUPS::GetUsualCount() const {
  return std::size_t(std::ranges::count_if(groups, [this](const auto& group) { return IsUsual(group); }));
}

std::size_t CUT_COLOR_GROUPS::GetSelectedCount() const {
  return std::size_t(std::ranges::count(groups, true, &CUT_COLOR_GROUP::selected));
}

std::vector<PlannedColor> CUT_COLOR_GROUPS::Describe(const std::vector<PlannedColor>& plan, bool withTicks) const {
  if (m_areFilms) {
    CUT_COLOR_GROUPS onOneSheet = *this;
    onOneSheet.SetFilms(false);
    return onOneSheet.Describe(plan, withTicks);
  }
  std::vector<PlannedColor> colors;
  std::set<CZR_String> here;
  for (const CUT_COLOR_GROUP& group : groups) {
    here.insert(group.names.begin(), group.names.end());
    if (!group.look.empty()) here.insert(group.look);
    if (group.otherTick) here.insert(NameAsFilm(group));
    if (group.otherTick == true) colors.push_back({.name = NameAsFilm(group)});
    const auto planned = FindPlanned(plan, group);
    const bool isCut = withTicks ? group.selected : planned == plan.end() || planned->isCut;
    if (isCut && !group.isPlaced && group.tools.empty()) continue;
    const bool isWhole = !group.look.empty() && std::ranges::count(groups, group.look, &CUT_COLOR_GROUP::look) == 1;
    for (const CZR_String& name : isWhole ? std::vector{group.look} : group.names)
      colors.push_back({name, isCut, group.isPlaced, group.tools});
  }
  return PutInPlan(std::move(colors), plan, [&here](const PlannedColor& each) { return here.contains(each.name); });
}

bool CUT_COLOR_GROUPS::IsSelected(const CZR_VyrnObject& object) const {
  const CUT_COLOR_GROUP wanted = GroupFor(object, m_byStroke);
  const auto isWanted = [&wanted](const CUT_COLOR_GROUP& group) { return Has(group, wanted); };
  return std::ranges::none_of(groups, isWanted) ||
         std::ranges::any_of(groups, [&](const CUT_COLOR_GROUP& group) { return group.selected && isWanted(group); });
}

bool CUT_COLOR_GROUPS::IsOf(std::size_t group, const CZR_VyrnObject& object) const {
  return Has(groups[group], GroupFor(object, m_byStroke));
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

CUT_MATERIAL_PRESET_GROUPS::CUT_MATERIAL_PRESET_GROUPS(const CutObjects& objects, const CutPlan& plan) {
  const std::vector<PlannedLayer>& layers = plan.layers;
  CutObjects shared;
  for (CZR_VyrnObject* const object : objects) {
    if (IsInEveryGroup(object)) {
      shared.push_back(object);
    } else if (IsImage(object)) {
      constexpr bool kIsImageGroup = true;  // the list shows all images as one layer
      NeedGroup({}, 0, kIsImageGroup).entries.push_back({object});
    } else {
      const Preset own = PresetOf(*object);
      const long tool = object->GetTool().value;
      // The plan knows a layer by its objects' own preset. `given` is the one that the user has chosen in its place.
      const auto planned = std::ranges::find_if(layers, IsLayer(own, tool));
      const bool hasPlan = planned != layers.end();
      NeedGroup(hasPlan && planned->given ? *planned->given : own, tool)
          .entries.push_back({object, !hasPlan || planned->isCut});
    }
  }
  const auto listObjects = [](const CUT_MATERIAL_PRESET_GROUP& group) {
    CutObjects members;
    for (const CUT_MATERIAL_PRESET_GROUP::Entry& entry : group.entries) members.push_back(entry.object);
    return members;
  };
  // The groups get their usual order, in which pens come first; then the one that the user has chosen.
  if (IsInnerFirst(plan)) ZR_PutInnerFirst(groups, listObjects);
  std::ranges::stable_partition(groups, [](const auto& group) { return group.preset.type == Preset::Draw; });
  PutInOrder(groups, layers, [&layers](const CUT_MATERIAL_PRESET_GROUP& group) {
    return std::ranges::find_if(layers, [&group](const PlannedLayer& each) {
      return each.isPlaced && each.tool == group.tool && each.given.value_or(each.preset).IsSame(group.preset);
    });
  });
  for (CUT_MATERIAL_PRESET_GROUP& group : groups) {
    group.selected = std::ranges::any_of(group.entries, &CUT_MATERIAL_PRESET_GROUP::Entry::selected);
    if (group.preset.type == Preset::Draw) continue;  // a pen does not weed
    for (CZR_VyrnObject* const object : shared) group.entries.push_back({object, group.selected});
  }
}

std::vector<PlannedLayer> CUT_MATERIAL_PRESET_GROUPS::Describe(const std::vector<PlannedLayer>& plan) const {
  std::vector<PlannedLayer> layers, unchanged;  // unchanged: as without a plan, so the plan need not have them
  for (const CUT_MATERIAL_PRESET_GROUP& group : groups) {
    for (const auto& [object, isCut] : group.entries) {
      const Preset own = PresetOf(*object);
      if (IsInEveryGroup(object)) continue;
      const bool isUnchanged = isCut && !group.isPlaced && own.IsSame(group.preset);
      std::vector<PlannedLayer>& list = isUnchanged ? unchanged : layers;
      if (std::ranges::any_of(list, IsLayer(own, group.tool))) continue;  // ticked and moved with the rest of its layer
      PlannedLayer& layer = list.emplace_back(AsPlanned(own), group.tool, isCut, group.isPlaced);
      if (!own.IsSame(group.preset)) layer.given = AsPlanned(group.preset);
    }
  }
  return PutInPlan(layers, plan, [&](const PlannedLayer& each) {
    const auto isIt = IsLayer(each.preset, each.tool);
    return std::ranges::any_of(layers, isIt) || std::ranges::any_of(unchanged, isIt);
  });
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
    // Both had all weeding lines. ZR_MakeJobs takes each object once.
    to.entries.insert(to.entries.end(), moved.entries.begin(), moved.entries.end());
  }
  return std::size_t(&to - groups.data());
}
