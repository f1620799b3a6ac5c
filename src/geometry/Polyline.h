// Chains of points: fewer of them, and whether they go round a convex area.
#pragma once

#include <span>
#include <vector>

#include "geometry/Point.h"

// How far a point lies from the endless line through a and b; from a where these coincide.
double ZR_PointLineDistance(Point point, Point a, Point b);
// Whether a point lies nearer than that to a side of the ring, whose last corner is joined to the first.
bool ZR_IsOnRing(std::span<const Point> ring, Point point, double distance);
// Keeps the ends, and the points that lie farther than the tolerance from the lines between those that are kept.
std::vector<Point> ZR_ReducePolyline(std::span<const Point> points, double tolerance);
std::vector<std::size_t> ZR_FindBends(std::span<const Point> points, double tolerance);  // which ones those are
// Whether the line from-at-to has a corner that must not be rounded: it turns by more than 30 degrees, and a bow from
// the middle of one side to that of the other would pass the corner farther off than the distance.
bool ZR_IsCorner(Point from, Point at, Point to, double distance);

enum class CZR_PolygonClass {
  Empty,
  NotConvex,
  FoldedLine,      // on one line, to and fro more than once
  Flat,            // on one line
  ConvexPositive,  // the cross products of consecutive edges
  ConvexNegative
};
// Tells the kind of a polygon, whose last corner is joined to the first: much is quicker with convex ones.
CZR_PolygonClass ClassifyPolygonConvexity(std::span<const Point> corners);
