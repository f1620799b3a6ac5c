#include "output/LinesOnOthers.h"

#include <algorithm>
#include <map>

#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/SharedLines.h"
#include "pathops/Crop.h"
#include "pathops/Inputs.h"

namespace {
struct Line {
  const CZR_VyrnPath* path;
  const CZR_VyrnObject* object;
};
}  // namespace

static std::vector<const CZR_VyrnPath*> PathsOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> paths;
  if (object.GetChildren().empty()) ZR_CollectCutPaths(object, paths);
  std::vector<const CZR_VyrnPath*> all;
  std::ranges::transform(paths, std::back_inserter(all), &CutPath::path);
  return all;
}

static std::vector<const CZR_VyrnPath*> PathsOf(std::span<const Line> lines) {
  std::vector<const CZR_VyrnPath*> all;
  std::ranges::transform(lines, std::back_inserter(all), &Line::path);
  return all;
}

// Gives a copy that has other paths in place of some of the object's own: the parts that are named for these.
static ObjectPtr CutOnly(const CZR_VyrnObject& object, const std::map<const CZR_VyrnPath*, OwnParts>& parts) {
  ObjectPtr copy = object.GetKind() == ObjectKind::Dash ? object.CreateInstance() : ZR_NewShape();
  for (const CZR_VyrnPath* const path : PathsOf(object)) {
    const auto partsOfPath = parts.find(path);
    if (partsOfPath == parts.end()) {
      copy->GetPathList().AddPath(path->Clone());
    } else {
      for (const OutlineSegments& part : partsOfPath->second) copy->GetPathList().AddPath(ZR_MakePath(part));
    }
  }
  if (copy->GetPathList().GetPaths().empty()) return nullptr;
  ZR_TakePlaceOf(object, *copy);
  return copy;
}

// Finds stones that would lie on others. Each shape and each letter got its stones without regard to its neighbours.
// Where two have no room, the one in front stays.
static std::vector<bool> FindStonesOnOthers(std::span<const Line> lines) {
  constexpr double kTouch = 0.2;  // units
  std::vector<std::size_t> stones;
  std::vector<CZR_DoubleRect> holes;              // squares around the stones
  for (std::size_t i = lines.size(); i-- > 0;) {  // from front to back
    const CZR_DoubleRect& box = lines[i].path->GetCurveBounds();
    if (ZR_GetEffectLook(*lines[i].object) != EffectLook::Stones || !ZR_IsFinite(box)) continue;
    stones.push_back(i);
    holes.push_back(ZR_BoxAround(box.Center(), std::max(box.Width(), box.Height()) / 2));
  }
  const BoxTree tree(holes);
  std::vector<bool> found(lines.size());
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
  std::map<std::size_t, std::vector<Line>> groups;
  for (const CZR_VyrnObject* const object : objects) {
    std::vector<Line>& lines = groups[groupOf(*object)];
    for (const CZR_VyrnPath* const path : PathsOf(*object)) lines.push_back({path, object});
  }
  LinesOnOthers found;
  // What is left of those paths that are not cut whole, by their objects.
  std::unordered_map<const CZR_VyrnObject*, std::map<const CZR_VyrnPath*, OwnParts>> left;
  const auto leaveOut = [&left](std::vector<Line>& lines, const std::vector<bool>& areLeftOut) {
    std::vector<Line> others;
    for (std::size_t i = 0; i < lines.size(); ++i) {
      if (areLeftOut[i])
        left[lines[i].object][lines[i].path] = {};
      else
        others.push_back(lines[i]);
    }
    lines = std::move(others);
  };
  for (auto& [group, lines] : groups) {
    const std::vector<bool> areStonesOnOthers = FindStonesOnOthers(lines);
    found.stones += std::size_t(std::ranges::count(areStonesOnOthers, true));
    leaveOut(lines, areStonesOnOthers);
    leaveOut(lines, ZR_FindRepeated(PathsOf(lines), distance));
    if (sharing == Sharing::Wholly) continue;
    std::vector<std::optional<OwnParts>> parts = ZR_FindOwnParts(PathsOf(lines), distance);
    for (std::size_t i = 0; i < parts.size(); ++i)
      if (parts[i]) left[lines[i].object][lines[i].path] = std::move(*parts[i]);
  }
  for (const auto& [object, parts] : left) found.instead[object] = CutOnly(*object, parts);
  return found;
}

ObjectPtr ZR_CutWithout(const CZR_VyrnObject& object, const CutPaths& paths) {
  std::map<const CZR_VyrnPath*, OwnParts> parts;
  for (const CZR_VyrnPath* const path : paths) parts[path] = {};
  return CutOnly(object, parts);
}
