#include "cutting/jobs/CutOnce.h"

#include "cutting/models/VyrnCutterSettings.h"
#include "document/objects/VyrnObject.h"
#include "geometry/SameLines.h"
#include "pathops/Crop.h"
#include "pathops/Inputs.h"

namespace {

// What the cutter does alike.
using Doing = std::tuple<CZR_String, CutDrawType, std::size_t, unsigned, bool>;

class Doings {
 public:
  Doings(const CZR_VyrnCutJob& job, bool isLaser) : m_job(job), m_isLaser(isLaser) {}

  Doing Of(const CZR_VyrnObject& object) {
    const CZR_VyrnCutterSettingsToolData& tool = m_job.GetToolFor(object);
    const bool isOwn = &tool != &m_job.tools[0] && &tool != &m_job.tools[1];
    const bool hasStroke = object.GetStrokeType().value != StrokeType::None;
    return {isOwn ? CZR_VyrnCutterSettings::DescribeTool(tool) : CZR_String(&tool == &m_job.tools[0] ? "1" : "2"),
            object.GetCutDrawType().value, NumberOf(object.GetOwn(Attributes::CutPreset)),
            m_isLaser ? object.GetStrokeColor().value.GetRGBValue() << 1 | unsigned(hasStroke) : 0,
            object.GetKind() == ObjectKind::Dash};
  }

 private:
  std::size_t NumberOf(const CutPresetPtr& preset) {
    if (!preset) return 0;
    const auto isSame = [&preset](const CutPresetPtr& each) { return each == preset || each->IsSame(*preset); };
    const auto found = std::ranges::find_if(m_presets, isSame);
    const std::size_t number = std::size_t(found - m_presets.begin()) + 1;
    if (found == m_presets.end()) m_presets.push_back(preset);
    return number;
  }

  const CZR_VyrnCutJob& m_job;
  const bool m_isLaser;
  std::vector<CutPresetPtr> m_presets{};
};

std::vector<const CZR_VyrnPath*> PathsOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> paths;
  if (object.GetChildren().empty()) object.CollectCutPaths(paths);
  std::vector<const CZR_VyrnPath*> all;
  std::ranges::transform(paths, std::back_inserter(all), &CutPath::path);
  return all;
}

}  // namespace

std::size_t CutOnce::Apply(CZR_VyrnCutJob& job, double distance, bool isLaser) {
  struct Lines {
    std::vector<const CZR_VyrnPath*> paths{};
    std::vector<const CZR_VyrnObject*> objects{};
  };
  std::map<Doing, Lines> all;
  Doings doings(job, isLaser);
  for (const CZR_VyrnObject* const object : job.objects) {
    Lines& lines = all[doings.Of(*object)];
    for (const CZR_VyrnPath* const path : PathsOf(*object)) {
      lines.paths.push_back(path);
      lines.objects.push_back(object);
    }
  }
  std::size_t count = 0;
  std::unordered_map<const CZR_VyrnObject*, Paths> repeated;
  for (const auto& [doing, lines] : all) {
    const std::vector<bool> found = ZR_FindRepeated(lines.paths, distance);
    for (std::size_t i = 0; i < found.size(); ++i) {
      if (!found[i]) continue;
      repeated[lines.objects[i]].insert(lines.paths[i]);
      ++count;
    }
  }
  for (CZR_VyrnObject*& object : job.objects) {
    const auto its = repeated.find(object);
    if (its == repeated.end()) continue;
    m_objects.push_back(object);
    m_had.insert(object);
    const auto [copy, isNew] = m_copies.try_emplace({object, its->second});
    if (isNew) copy->second = ZR_CutWithout(*object, its->second);
    object = copy->second.get();
  }
  std::erase(job.objects, nullptr);
  return count;
}

ObjectPtr ZR_CutWithout(const CZR_VyrnObject& object, const std::set<const CZR_VyrnPath*>& paths) {
  ObjectPtr rest = object.GetKind() == ObjectKind::Dash ? object.CreateInstance() : ZR_NewShape();
  for (const CZR_VyrnPath* const path : PathsOf(object)) {
    if (!paths.contains(path)) rest->GetPathList().AddPath(path->Clone());
  }
  if (rest->GetPathList().GetPaths().empty()) return nullptr;
  ZR_CopyLook(object, *rest, CopyFlags::Stroke | CopyFlags::Fill);
  ZR_CutAsPartOf(object, *rest);
  rest->SetSelected(object.IsSelected());
  rest->SetTreeOrder(object.GetTreeOrder());
  return rest;
}
