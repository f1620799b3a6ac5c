#include "geometry/Segments.h"

#include <algorithm>

OutlineSegment ZR_LineSegment(Point start, Point end) {
  return {{start, ZR_Lerp(start, end, 1. / 3), ZR_Lerp(start, end, 2. / 3), end}, false};
}

void ZR_Reverse(OutlineSegments& line) {
  std::ranges::reverse(line);
  for (OutlineSegment& segment : line) segment.curve = segment.curve.Reversed();
}

OutlineSegments ZR_GetSegments(const CZR_VyrnPath& path) {
  OutlineSegments segments;
  for (const PathSegment& segment : path.GetSegments()) {
    segments.push_back(segment.IsCurve() ? OutlineSegment{segment.GetCurve(), true}
                                         : ZR_LineSegment(segment.start->position, segment.end->position));
  }
  return segments;
}

OutlineSegments ZR_SplitAtLine(std::span<const OutlineSegment> segments, Point from, Point to) {
  constexpr double kAtNode = 1e-7;  // units: a crossing so near to a node is that node, and divides nothing
  OutlineSegments pieces;
  for (const OutlineSegment& segment : segments) {
    std::vector<CurvePoint> crossings = segment.curve.IntersectLine(from, to);
    std::ranges::sort(crossings, {}, &CurvePoint::t);
    OutlineSegment rest = segment;
    double done = 0;
    for (const auto& [t, point] : crossings) {
      // A curve may come back to its start or end: only a crossing with nearly the same parameter is the node.
      if (ZR_IsNear(point, rest.curve.start, kAtNode) && t - done < 0.01) continue;
      if (ZR_IsNear(point, rest.curve.end, kAtNode) && t > 0.99) break;
      const auto [first, second] = rest.curve.Split((t - done) / (1 - done));
      pieces.push_back({first, segment.isCurve});
      rest.curve = second;
      done = t;
    }
    pieces.push_back(rest);
  }
  return pieces;
}

std::unique_ptr<CZR_VyrnPath> ZR_MakePath(std::span<const OutlineSegment> segments) {
  auto path = std::make_unique<CZR_VyrnPath>();
  path->AddPoint(segments.front().curve.start);
  for (const auto& [curve, isCurve] : segments) {
    if (isCurve) {
      path->AddPoint(curve.control1, PointKind::Control);
      path->AddPoint(curve.control2, PointKind::Control);
    }
    path->AddPoint(curve.end);
  }
  path->RecomputeBounds();
  return path;
}
