// Between a model's own values and the few steps of its simple scale.
#include "cutting/models/CutterModel.h"

long ValueScale::ToSimple(long value) const {
  if (simple.empty()) return value;
  const long below = std::ranges::count_if(simple, [value](SimpleStep step) { return step.upTo < value; });
  return std::min(below + 1, long(simple.size()));
}

long ValueScale::FromSimple(long step) const {
  return simple.empty() ? step : simple[std::size_t(std::clamp(step, 1L, long(simple.size())) - 1)].value;
}
