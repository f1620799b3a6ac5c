// How often a job is repeated on its material, as the plan wants it. Columns, rows and inches are as the page lies.
#pragma once

#include "document/cut/CutPlan.h"

struct CopyGrid {
  static constexpr double kRounding =
      1e-3;  // inches by which copies may be too large for the material: turned objects grow a little
  static constexpr long kMost = 100000;  // along one side

  CopyGrid() = default;
  CopyGrid(const PlannedCopies& plan, Point designSize, Point matSize);
  Point GetSize() const;  // of all copies

  bool isOn = false;
  long columns = 1, rows = 1;
  Point spacing{};  // the gap between two copies
  Point design{};   // the size of one copy
  Point media{};    // the size of the material; if the user has given none, that of the mat
};
