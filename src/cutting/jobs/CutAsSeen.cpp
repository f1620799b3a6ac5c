#include "cutting/jobs/CutAsSeen.h"

#include "cutting/jobs/AlikeCuts.h"

void CutAsSeen::Apply(CZR_VyrnCutJob& job) {
  AlikeCuts alike(job, false);
  Key key;
  for (const CZR_VyrnObject* const object : job.objects) key.emplace_back(object, alike.NumberOf(*object));
  const auto [seen, isNew] = m_seen.try_emplace(key);
  if (isNew) {
    seen->second =
        ZR_FindSeenShapes(job.objects, [&alike](const CZR_VyrnObject& object) { return alike.NumberOf(object); });
  }
  for (CZR_VyrnObject*& object : job.objects) {
    const auto its = seen->second.instead.find(object);
    if (its == seen->second.instead.end()) continue;
    m_objects.push_back(object);
    m_had.insert(object);
    object = its->second.get();
  }
  std::erase(job.objects, nullptr);
}
