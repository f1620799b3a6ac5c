#include "output/LinesOnOthers.h"

#include <algorithm>
#include <map>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/SameLines.h"
#include "geometry/SharedLines.h"
#include "pathops/Crop.h"
#include "pathops/Inputs.h"

static std::vector<const CZR_VyrnPath*> PathsOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> paths;
  if (object.GetChildren().empty()) ZR_CollectCutPaths(object, paths);
  std::vector<const CZR_VyrnPath*> all;
  std::ranges::transform(paths, std::back_inserter(all), &CutPath::path);
  return all;
}

// With others of its paths than the object has: those that are named there have only such parts.
static ObjectPtr CutOnly(const CZR_VyrnObject& object, const std::map<const CZR_VyrnPath*, OwnParts>& parts) {
  ObjectPtr rest = object.GetKind() == ObjectKind::Dash ? object.CreateInstance() : ZR_NewShape();
  for (const CZR_VyrnPath* const path : PathsOf(object)) {
    const auto its = parts.find(path);
    if (its == parts.end()) {
      rest->GetPathList().AddPath(path->Clone());
    } else {
      for (const OutlineSegments& part : its->second) rest->GetPathList().AddPath(ZR_MakePath(part));
    }
  }
  if (rest->GetPathList().GetPaths().empty()) return nullptr;
  ZR_TakePlaceOf(object, *rest);
  return rest;
}

// Each shape and each letter has got its stones by itself. Where two have no room, the one in front stays.
static std::vector<bool> FindStonesOnOthers(std::span<const CZR_VyrnPath* const> paths,
                                            std::span<const CZR_VyrnObject* const> owners) {
  constexpr double kTouch = 0.2;  // units
  std::vector<std::size_t> stones;
  std::vector<CZR_DoubleRect> holes;  // as wide as high
  for (std::size_t i = paths.size(); i-- > 0;) {
    const CZR_DoubleRect& box = paths[i]->GetCurveBounds();
    if (ZR_GetEffectLook(*owners[i]) != EffectLook::Stones || !ZR_IsFinite(box)) continue;
    stones.push_back(i);
    holes.push_back(ZR_BoxAround(box.Center(), std::max(box.Width(), box.Height()) / 2));
  }
  const BoxTree tree(holes);
  std::vector<bool> found(paths.size());
  for (std::size_t i = 0; i < stones.size(); ++i) {
    found[stones[i]] = std::ranges::any_of(tree.FindOverlapping(holes[i]), [&](std::size_t k) {
      const double apart = ZR_Distance(holes[i].Center(), holes[k].Center());
      return k < i && !found[stones[k]] && apart < (holes[i].Width() + holes[k].Width()) / 2 - kTouch;
    });
  }
  return found;
}

LinesOnOthers ZR_FindLinesOnOthers(std::span<const CZR_VyrnObject* const> objects,
                                   const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf, double distance,
                                   Sharing sharing) {
  struct Lines {
    std::vector<const CZR_VyrnPath*> paths{};
    std::vector<const CZR_VyrnObject*> objects{};
  };
  std::map<std::size_t, Lines> all;
  for (const CZR_VyrnObject* const object : objects) {
    Lines& lines = all[groupOf(*object)];
    for (const CZR_VyrnPath* const path : PathsOf(*object)) {
      lines.paths.push_back(path);
      lines.objects.push_back(object);
    }
  }
  LinesOnOthers found;
  std::unordered_map<const CZR_VyrnObject*, std::map<const CZR_VyrnPath*, OwnParts>> left;
  for (auto& [group, lines] : all) {
    const std::vector<bool> isOnStone = FindStonesOnOthers(lines.paths, lines.objects);
    Lines others;
    for (std::size_t i = 0; i < isOnStone.size(); ++i) {
      if (isOnStone[i]) {
        left[lines.objects[i]][lines.paths[i]] = {};
        ++found.stones;
      } else {
        others.paths.push_back(lines.paths[i]);
        others.objects.push_back(lines.objects[i]);
      }
    }
    lines = std::move(others);
    const std::vector<bool> repeated = ZR_FindRepeated(lines.paths, distance);
    std::vector<const CZR_VyrnPath*> once;
    std::vector<const CZR_VyrnObject*> owners;
    for (std::size_t i = 0; i < repeated.size(); ++i) {
      if (repeated[i]) {
        left[lines.objects[i]][lines.paths[i]] = {};
      } else if (sharing == Sharing::AlsoInPart) {
        once.push_back(lines.paths[i]);
        owners.push_back(lines.objects[i]);
      }
    }
    std::vector<std::optional<OwnParts>> parts = ZR_FindOwnParts(once, distance);
    for (std::size_t i = 0; i < parts.size(); ++i) {
      if (!parts[i]) continue;
      left[owners[i]][once[i]] = std::move(*parts[i]);
    }
  }
  for (const auto& [object, parts] : left) found.instead[object] = CutOnly(*object, parts);
  return found;
}

ObjectPtr ZR_CutWithout(const CZR_VyrnObject& object, const CutPaths& paths) {
  std::map<const CZR_VyrnPath*, OwnParts> parts;
  for (const CZR_VyrnPath* const path : paths) parts[path] = {};
  return CutOnly(object, parts);
}

std::size_t PresetNumbers::Of(const CutPresetPtr& preset) {
  if (!preset) return 0;
  const auto isSame = [&preset](const CutPresetPtr& each) { return each == preset || each->IsSame(*preset); };
  const auto found = std::ranges::find_if(m_presets, isSame);
  const std::size_t number = std::size_t(found - m_presets.begin()) + 1;
  if (found == m_presets.end()) m_presets.push_back(preset);
  return number;
}
