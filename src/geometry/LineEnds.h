// Open lines that end on others, and are to run on along those. A drag knife would leave the corner where two cuts meet
// uncut.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "geometry/VyrnPath.h"

struct EndingLine {
  const CZR_VyrnPath* path;
  double runsOn = 0;  // units, beyond both ends; 0: others may run on along it
};

// Gives for each line a longer one, which runs on along the line that it ends on, to the side where it turns less.
// Null: it ends on none, or is not to run on. `near`: an end so many units beside a line counts as on it.
std::vector<std::unique_ptr<CZR_VyrnPath>> ZR_RunOnAlongOthers(std::span<const EndingLine> lines, double near);
