// The first step of tracing: finds the closed lines along pixel edges between ink and paper, and which
// of them lies inside which.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "geometry/Point.h"
#include "trace/core/BitPlane.h"
#include "trace/core/TraceOptions.h"

class CZR_VyrnProgress;

using PixelCorner = CZR_Point<int>;  // the top left corner of the pixel with these coordinates

struct Boundary {
  static constexpr int kOutermost = -1;

  std::vector<PixelCorner> points{};  // each is a unit from the last; from a bottom left corner upward
  bool isHole = false;
  int parent = kOutermost;  // the index of the boundary directly around it
};

// They are sorted from the last row to the first, and from the left, so that a parent comes before its
// children. None: cancelled.
std::optional<std::vector<Boundary>> ZR_FindBoundaries(const BitPlane& ink, const TraceOptions& options,
                                                       const CZR_VyrnProgress* progress);

// Gives the ink with its holes filled, and without specks. None: cancelled.
std::optional<BitPlane> ZR_Silhouette(const BitPlane& ink, const TraceOptions& options,
                                      const CZR_VyrnProgress* progress);

// Gives indices: an outline, then its holes, then in the same order what lies inside them, and then the next outline.
std::vector<int> ZR_OrderByNesting(std::span<const Boundary> boundaries);
