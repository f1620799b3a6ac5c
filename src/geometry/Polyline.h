// Chains of points: fewer of them, and whether they go round a convex area.
#pragma once

#include <span>
#include <vector>

#include "geometry/Point.h"

// From the endless line through a and b; from the point itself where these coincide.
double ZR_PointLineDistance(Point point, Point a, Point b);
// Nearer than that to a side of the ring, whose last corner is joined to the first.
bool ZR_IsOnRing(std::span<const Point> ring, Point point, double distance);
// The ends, and what lies farther than the tolerance from the line between the points that are kept.
std::vector<Point> ZR_ReducePolyline(std::span<const Point> points, double tolerance);

enum class CZR_PolygonClass {
  Empty,
  NotConvex,
  FoldedLine,      // on one line, to and fro more than once
  Flat,            // on one line
  ConvexPositive,  // the cross products of consecutive edges
  ConvexNegative
};
// The last corner is joined to the first. For what is quicker with convex shapes.
CZR_PolygonClass ClassifyPolygonConvexity(std::span<const Point> corners);
