// The first step of tracing: the closed walks along the pixel edges between ink and paper, and which lies in which.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "geometry/Point.h"
#include "trace/core/BitPlane.h"
#include "trace/core/TraceOptions.h"

class CZR_VyrnProgress;

using PixelCorner = CZR_Point<int>;  // the top left one of that pixel

struct Boundary {
  static constexpr int kOutermost = -1;

  std::vector<PixelCorner> points{};  // a unit apart, from a bottom left corner upward
  bool isHole = false;
  int parent = kOutermost;  // the index of the one that it lies directly in
};

// From the last row to the first, each from the left: a parent comes before its children. None: cancelled.
std::optional<std::vector<Boundary>> ZR_FindBoundaries(const BitPlane& ink, const TraceOptions& options,
                                                       const CZR_VyrnProgress* progress);

// The ink with its holes filled, and without its specks. None: cancelled.
std::optional<BitPlane> ZR_Silhouette(const BitPlane& ink, const TraceOptions& options,
                                      const CZR_VyrnProgress* progress);

// Indices: an outline, its holes, then in the same way what lies in each of these, and only then the next outline.
std::vector<int> ZR_OrderByNesting(std::span<const Boundary> boundaries);
