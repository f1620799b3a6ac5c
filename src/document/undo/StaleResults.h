// Objects whose shadows, patterns and effects no longer fit them after a step of the history. These are built once,
// when all of the step is applied: only then is every object where it belongs, and as large.
#pragma once

#include <cstdint>
#include <map>
#include <utility>

class CZR_VyrnDocument;
class CZR_VyrnObject;

class StaleResults {
 public:
  enum class Which { Effect, All };
  void Add(const CZR_VyrnObject& object, Which which);  // on a page; with all below it
  void Add(const StaleResults& others);
  void Build(CZR_VyrnDocument& document) const;

 private:
  using Key = std::pair<std::int64_t, std::int64_t>;  // page and id: a later item may replace the object itself
  void Add(Key key, Which which);

  std::map<Key, Which> m_objects;
};
