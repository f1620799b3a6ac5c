// Objects whose shadows, patterns and effects must be built anew after a step of the history. That is done once, when
// the whole step is applied: only then does every object have its place and size.
#pragma once

#include <cstdint>
#include <map>
#include <utility>

class CZR_VyrnDocument;
class CZR_VyrnObject;

class StaleResults {
 public:
  enum class Which { Effect, All };                     // All: also shadows and patterns
  void Add(const CZR_VyrnObject& object, Which which);  // the object is on a page; also those below it
  void Add(const StaleResults& others);
  void Build(CZR_VyrnDocument& document) const;

 private:
  using Key = std::pair<std::int64_t, std::int64_t>;  // page and id, not the object: a later item may replace it
  void Add(Key key, Which which);

  std::map<Key, Which> m_objects;
};
