// The arrow keys as directions.
#pragma once

#include "ui/View.h"

// One step, to the right and downward; none: it is no arrow key.
inline std::optional<Point> ZR_GetArrowDirection(Key key) {
  const Point step{double((key == Key::Right) - (key == Key::Left)), double((key == Key::Down) - (key == Key::Up))};
  return step == Point{} ? std::nullopt : std::optional(step);
}
