// Where a new object goes on the page.
#pragma once

#include "geometry/Point.h"

// InView: beside what lies there.
struct Placing {
  enum Where { AsItIs, AtOrigin, InView, AtPoint, NextInRow } where = InView;  // AtPoint also starts a row
  Point point{};                                                               // inches
  bool undoable = true, intoSelectedFolder = false;
};
