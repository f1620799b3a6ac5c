// The last steps of tracing: makes corners or curves of a polygon's vertices, and joins runs of curves.
#pragma once

#include <span>
#include <vector>

#include "geometry/Point.h"

// It begins where the segment before it ends; the first one, where the last one ends.
struct TracedSegment {
  Point control1{}, control2{}, end{};  // a corner is two lines that meet at control2
  bool isCorner = false;
};

// The segment for one vertex, from the middle of one edge to the middle of the next.
struct RoundedVertex {
  TracedSegment segment{};
  Point vertex{};
  double smoothness = 0;  // for a curve: how far its handles reach towards the vertex, up to 1
};

// The threshold is that of TraceOptions: the higher, the fewer corners. From 4/3 on there are none.
std::vector<RoundedVertex> ZR_FitCorners(std::span<const Point> polygon, double cornerThreshold);
// Gives the fewest segments that stay within the tolerance, and of such solutions the closest.
std::vector<TracedSegment> ZR_MergeCurveSegments(std::span<const RoundedVertex> outline, double tolerance);
