// Lines that lie exactly on others are cut once, where one job has them for the same tool and preset.
#pragma once

#include <map>
#include <unordered_set>

#include "cutting/jobs/VyrnCutJob.h"
#include "output/LinesOnOthers.h"

class CutOnce {
 public:
  void Begin() { m_objects.clear(), m_had.clear(); }  // with another list of jobs for the same objects
  // Those of its objects that have such lines go, or give way to copies without them, which last as long as this.
  // Nearer than the distance, in units, two lines are one. Lasers know their tool by the stroke. Gives the number.
  std::size_t Apply(CZR_VyrnCutJob& job, double distance, bool isLaser);
  bool Had(const CZR_VyrnObject* object) const { return m_had.contains(object); }
  const std::vector<const CZR_VyrnObject*>& GetObjects() const { return m_objects; }  // that had them, job by job

 private:
  std::vector<const CZR_VyrnObject*> m_objects{};
  std::unordered_set<const CZR_VyrnObject*> m_had{};
  std::map<std::pair<const CZR_VyrnObject*, CutPaths>, ObjectPtr> m_copies{};
};
