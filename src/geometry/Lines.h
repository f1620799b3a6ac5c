// Distances, angles and crossings of straight lines.
#pragma once

#include <cmath>
#include <optional>

#include "geometry/Point.h"

constexpr double ZR_Dot(Point a, Point b) { return a.x * b.x + a.y * b.y; }
constexpr double ZR_Cross(Point a, Point b) { return a.x * b.y - a.y * b.x; }
constexpr Point ZR_Lerp(Point from, Point to, double t) { return from + (to - from) * t; }
constexpr Point ZR_MidPoint(Point a, Point b) { return ZR_Lerp(a, b, 0.5); }
inline double ZR_Length(Point vector) { return std::sqrt(ZR_Dot(vector, vector)); }
inline double ZR_Distance(Point a, Point b) { return ZR_Length(b - a); }
// Whether two points lie nearer to each other than the distance, in x and in y.
inline bool ZR_IsNear(Point a, Point b, double distance) {
  return std::abs(a.x - b.x) < distance && std::abs(a.y - b.y) < distance;
}
inline bool ZR_IsFinite(const CZR_DoubleRect& box) {
  return std::isfinite(box.left + box.top + box.right + box.bottom);
}

// The point so far from the origin, in the direction from one point to the other; the origin where these coincide.
Point ZR_PointAlong(Point from, Point to, Point origin, double distance);
// A point beside the start of a line, on its left as seen on the screen, or with a negative distance on its right.
Point ZR_OffsetPerpendicular(Point from, Point to, double distance);
// The second line's direction less the first one's, in degrees; between -360 and 360, not normalised.
double ZR_AngleBetweenLines(Point from1, Point to1, Point from2, Point to2);

// The nearest point of a segment, which may be one of its ends.
Point ZR_ClosestPointOnSegment(Point point, Point a, Point b);
inline double ZR_DistanceToSegment(Point point, Point a, Point b) {
  return ZR_Distance(point, ZR_ClosestPointOnSegment(point, a, b));
}

// Where two segments cross, their ends included; nothing for parallel ones.
std::optional<Point> ZR_SegmentIntersection(Point a1, Point a2, Point b1, Point b2);
// Whether two segments cross, or lie on one line and share a part of it.
bool ZR_SegmentsTouch(Point a1, Point a2, Point b1, Point b2);
