// How often a job is repeated on its material, as the plan wants it. Columns, rows and inches are as the page lies.
#pragma once

#include "document/cut/CutPlan.h"

struct CopyGrid {
  static constexpr double kRounding = 1e-3;  // what fits but for that, does: turned objects grow by a hair
  static constexpr long kMost = 100000;      // along one side

  CopyGrid() = default;
  CopyGrid(const PlannedCopies& plan, Point designSize, Point matSize);
  Point GetSize() const;  // of all copies

  bool isOn = false;
  long columns = 1, rows = 1;
  Point spacing{}, design{}, media{};
};
