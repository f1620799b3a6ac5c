// The last steps of tracing: a polygon's vertices become corners or curves, and runs of curves fewer ones.
#pragma once

#include <span>
#include <vector>

#include "geometry/Point.h"

// It begins at the end of the one before it; the first at that of the last.
struct TracedSegment {
  Point control1{}, control2{}, end{};  // a corner is two lines, which meet at control2
  bool isCorner = false;
};

// One for each vertex, from the middle of one edge to that of the next.
struct RoundedVertex {
  TracedSegment segment{};
  Point vertex{};
  double smoothness = 0;  // of a curve: how far towards the vertex its handles reach, up to 1
};

std::vector<RoundedVertex> ZR_FitCorners(std::span<const Point> polygon, double cornerThreshold);
// The fewest segments within the tolerance, and of those the closest.
std::vector<TracedSegment> ZR_MergeCurveSegments(std::span<const RoundedVertex> outline, double tolerance);
