// Finding four L marks with a sensor that only tells where a probe has met a line.
#pragma once

#include <functional>
#include <optional>

#include "cutting/marks/RegMarkCorrection.h"
#include "cutting/models/CutterValues.h"

// In the device's axes and steps, from where the first mark should be.
struct SagaScan {
  std::function<std::optional<Steps>(Steps from, Steps to)> probe;  // none: it has met nothing
  Steps apart;
  double armLength, lineWidth;
};

// The corners near (0, 0), (x, 0), (x, y) and (0, y). None: a mark was not found.
std::optional<std::array<Point, 4>> ZR_ScanSagaMarks(const SagaScan& scan);
