// Objects that a job cuts otherwise than they were drawn: others take their places in it.
#pragma once

#include <map>
#include <unordered_set>

#include "cutting/jobs/AlikeCuts.h"

template <class Found>  // has `instead`, an object for each of them; null: none
class CutInstead {
 public:
  void Begin() { m_objects.clear(), m_had.clear(), m_rests.clear(); }  // with another list of jobs for the same objects

  // What takes their places lasts as long as this. Lasers know their tool by the stroke.
  template <class Find>  // is called with the job's objects, a number for what is done with each, and the distance
  const Found& Apply(CZR_VyrnCutJob& job, bool isLaser, double distance, const Find& find) {
    AlikeCuts alike(job, isLaser);
    const auto numberOf = [&alike](const CZR_VyrnObject& object) { return alike.NumberOf(object); };
    Key key{distance, {}};
    for (const CZR_VyrnObject* const object : job.objects) key.second.emplace_back(object, numberOf(*object));
    const auto [place, isNew] = m_found.try_emplace(std::move(key));
    const Found& found = isNew ? place->second = find(job.objects, numberOf, distance) : place->second;
    for (CZR_VyrnObject*& object : job.objects) {
      const auto its = found.instead.find(object);
      if (its == found.instead.end()) continue;
      m_objects.push_back(object);
      m_had.insert(object);
      m_rests.insert(object = its->second.get());
    }
    std::erase(job.objects, nullptr);
    return found;
  }

  bool Had(const CZR_VyrnObject* object) const { return m_had.contains(object); }
  bool Has(const CZR_VyrnObject* object) const { return m_rests.contains(object); }   // in the place of another one
  const std::vector<const CZR_VyrnObject*>& GetObjects() const { return m_objects; }  // of these jobs

 private:
  using Key = std::pair<double, std::vector<std::pair<const CZR_VyrnObject*, std::size_t>>>;

  std::vector<const CZR_VyrnObject*> m_objects{};
  std::unordered_set<const CZR_VyrnObject*> m_had{}, m_rests{};
  std::map<Key, Found> m_found{};  // a window builds its jobs anew with each change
};
