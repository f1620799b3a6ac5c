#include "cutting/jobs/CutOnce.h"

#include "cutting/jobs/AlikeCuts.h"

std::size_t CutOnce::Apply(CZR_VyrnCutJob& job, double distance, bool isLaser) {
  AlikeCuts alike(job, isLaser);
  const LinesOnOthers found = ZR_FindLinesOnOthers(
      job.objects, [&alike](const CZR_VyrnObject& object) { return alike.NumberOf(object); }, distance);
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
