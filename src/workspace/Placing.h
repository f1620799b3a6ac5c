// Where a new object goes on the page.
#pragma once

#include "geometry/Point.h"

// InView: at a free place in what is seen of the mat. AtPoint: with its top left corner there, as the first of a row.
// NextInRow: right of the last one.
struct Placing {
  enum Where { AsItIs, AtOrigin, InView, AtPoint, NextInRow } where = InView;
  Point point{};  // inches
};
