// Which of many outlines lie inside which.
#pragma once

#include <functional>
#include <vector>

#include "geometry/Point.h"

struct Containment {
  std::vector<std::size_t> outermost{};
  std::vector<std::vector<std::size_t>> inside{};  // of each: those directly in it
};

// They are taken one after the other: each sinks into the first one that contains it, as deep as it can, and there
// takes in those that it contains. One is asked whether it contains another only when that one's probe lies in its box.
Containment ZR_FindContainment(const std::vector<CZR_DoubleRect>& boxes, const std::vector<Point>& probes,
                               const std::function<bool(std::size_t outer, std::size_t inner)>& contains);
