// Sub-paths as lists of lines and curves, to be cut up and put together again.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "geometry/VyrnPath.h"
#include "geometry/bezier/CubicBezier.h"

struct OutlineSegment {
  CZR_CubicBezier curve;  // of a line, the controls divide it into thirds
  bool isCurve;
};
using OutlineSegments = std::vector<OutlineSegment>;
OutlineSegment ZR_LineSegment(Point start, Point end);
void ZR_Reverse(OutlineSegments& line);

OutlineSegments ZR_GetSegments(const CZR_VyrnPath& path);  // at the nodes' current positions, not the original ones
// Divides the segments that cross the line from one point to the other; none is divided at a node.
OutlineSegments ZR_SplitAtLine(std::span<const OutlineSegment> segments, Point from, Point to);
// A path of at least one segment; each begins where the last one ends.
std::unique_ptr<CZR_VyrnPath> ZR_MakePath(std::span<const OutlineSegment> segments);
