#include "output/LinesOnOthers.h"

#include <algorithm>
#include <map>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/SameLines.h"
#include "pathops/Crop.h"
#include "pathops/Inputs.h"

static std::vector<const CZR_VyrnPath*> PathsOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> paths;
  if (object.GetChildren().empty()) ZR_CollectCutPaths(object, paths);
  std::vector<const CZR_VyrnPath*> all;
  std::ranges::transform(paths, std::back_inserter(all), &CutPath::path);
  return all;
}

LinesOnOthers ZR_FindLinesOnOthers(std::span<const CZR_VyrnObject* const> objects,
                                   const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf, double distance) {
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
  for (const auto& [group, lines] : all) {
    const std::vector<bool> repeated = ZR_FindRepeated(lines.paths, distance);
    for (std::size_t i = 0; i < repeated.size(); ++i) {
      if (!repeated[i]) continue;
      found.paths[lines.objects[i]].insert(lines.paths[i]);
      ++found.count;
    }
  }
  return found;
}

ObjectPtr ZR_CutWithout(const CZR_VyrnObject& object, const CutPaths& paths) {
  ObjectPtr rest = object.GetKind() == ObjectKind::Dash ? object.CreateInstance() : ZR_NewShape();
  for (const CZR_VyrnPath* const path : PathsOf(object)) {
    if (!paths.contains(path)) rest->GetPathList().AddPath(path->Clone());
  }
  if (rest->GetPathList().GetPaths().empty()) return nullptr;
  ZR_TakePlaceOf(object, *rest);
  return rest;
}

std::size_t PresetNumbers::Of(const CutPresetPtr& preset) {
  if (!preset) return 0;
  const auto isSame = [&preset](const CutPresetPtr& each) { return each == preset || each->IsSame(*preset); };
  const auto found = std::ranges::find_if(m_presets, isSame);
  const std::size_t number = std::size_t(found - m_presets.begin()) + 1;
  if (found == m_presets.end()) m_presets.push_back(preset);
  return number;
}
