// The way of the head over the mat: always on to the nearest start, and band by band to spare the roller.
#pragma once

#include <span>
#include <vector>

#include "geometry/Point.h"

struct TourRules {
  enum Direction { Down, Up, Right, Left };  // on the page; the tour begins at the edge behind it

  Direction direction = Down;
  // The side that it begins on: the left when it goes down or up, the bottom when right, the right when left.
  bool beginsOnUsualSide = true;
  Point mat{};      // as it is seen, 96 units an inch
  double band = 0;  // 96 units an inch; 0: all at once
};

// The indices of the starts, in the order in which the head goes to them. Those that lie off the mat come last.
std::vector<std::size_t> ZR_FindTour(std::span<const Point> starts, const TourRules& rules);
