#include "core/State.h"

#include <mutex>

static std::mutex g_lock;  // several threads may be the first to use a value

static std::vector<StateValue*>& All() {
  static std::vector<StateValue*> values;
  return values;
}

static std::vector<StateValue*> ListAll() {
  const std::lock_guard guard(g_lock);
  return All();
}

StateValue::StateValue() {
  const std::lock_guard guard(g_lock);
  All().push_back(this);
}

StateCopy ZR_CopyState() {
  StateCopy copy;
  for (const StateValue* const value : ListAll()) copy.push_back(value->Copy());
  return copy;
}

void ZR_PutBackState(const StateCopy& copy) {
  const std::vector<StateValue*> values = ListAll();
  for (std::size_t i = 0; i < values.size(); ++i) values[i]->PutBack(i < copy.size() ? copy[i] : std::any());
}
