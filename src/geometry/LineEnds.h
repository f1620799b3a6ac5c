// Open lines that end on others, and are to run on along those.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "geometry/VyrnPath.h"

struct EndingLine {
  const CZR_VyrnPath* path;
  double runsOn = 0;  // units, beyond both ends; 0: others may run on along it
};

// For each of them the longer one; null: it ends on no other, or is to stay. At its end it turns as little as it can.
std::vector<std::unique_ptr<CZR_VyrnPath>> ZR_RunOnAlongOthers(std::span<const EndingLine> lines, double near);
