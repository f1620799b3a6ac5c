#include "cutting/jobs/CutOnce.h"

#include "cutting/models/VyrnCutterSettings.h"
#include "document/objects/VyrnObject.h"

namespace {

// What the cutter does alike has one number.
class Doings {
 public:
  Doings(const CZR_VyrnCutJob& job, bool isLaser) : m_job(job), m_isLaser(isLaser) {}

  std::size_t NumberOf(const CZR_VyrnObject& object) {
    const CZR_VyrnCutterSettingsToolData& tool = m_job.GetToolFor(object);
    const bool isOwn = &tool != &m_job.tools[0] && &tool != &m_job.tools[1];
    const bool hasStroke = object.GetStrokeType().value != StrokeType::None;
    const Doing doing{
        isOwn ? CZR_VyrnCutterSettings::DescribeTool(tool) : CZR_String(&tool == &m_job.tools[0] ? "1" : "2"),
        object.GetCutDrawType().value, m_presets.Of(object.GetOwn(Attributes::CutPreset)),
        m_isLaser ? object.GetStrokeColor().value.GetRGBValue() << 1 | unsigned(hasStroke) : 0,
        object.GetKind() == ObjectKind::Dash};
    return m_numbers.try_emplace(doing, m_numbers.size()).first->second;
  }

 private:
  using Doing = std::tuple<CZR_String, CutDrawType, std::size_t, unsigned, bool>;

  const CZR_VyrnCutJob& m_job;
  const bool m_isLaser;
  PresetNumbers m_presets{};
  std::map<Doing, std::size_t> m_numbers{};
};

}  // namespace

std::size_t CutOnce::Apply(CZR_VyrnCutJob& job, double distance, bool isLaser) {
  Doings doings(job, isLaser);
  const LinesOnOthers found = ZR_FindLinesOnOthers(
      job.objects, [&doings](const CZR_VyrnObject& object) { return doings.NumberOf(object); }, distance);
  for (CZR_VyrnObject*& object : job.objects) {
    const auto its = found.paths.find(object);
    if (its == found.paths.end()) continue;
    m_objects.push_back(object);
    m_had.insert(object);
    const auto [copy, isNew] = m_copies.try_emplace({object, its->second});
    if (isNew) copy->second = ZR_CutWithout(*object, its->second);
    object = copy->second.get();
  }
  std::erase(job.objects, nullptr);
  return found.count;
}
