// Filled shapes that lie on each other are cut as they are seen, where one job has them for the same tool and preset.
#pragma once

#include <map>
#include <unordered_set>

#include "cutting/jobs/VyrnCutJob.h"
#include "pathops/SeenShapes.h"

class CutAsSeen {
 public:
  void Begin() { m_objects.clear(), m_had.clear(); }  // with another list of jobs for the same objects
  void Apply(CZR_VyrnCutJob& job);                    // what takes their places lasts as long as this
  bool Had(const CZR_VyrnObject* object) const { return m_had.contains(object); }
  const std::vector<const CZR_VyrnObject*>& GetObjects() const { return m_objects; }  // whose edges are not all seen

 private:
  using Key = std::vector<std::pair<const CZR_VyrnObject*, std::size_t>>;  // with what is done with each

  std::vector<const CZR_VyrnObject*> m_objects{};
  std::unordered_set<const CZR_VyrnObject*> m_had{};
  std::map<Key, SeenShapes> m_seen{};  // a window builds its jobs anew with each change
};
