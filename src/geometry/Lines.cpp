#include "geometry/Lines.h"

#include <algorithm>
#include <numbers>

Point ZR_PointAlong(Point from, Point to, Point origin, double distance) {
  const double length = ZR_Distance(from, to);
  return length > 0 ? origin + (to - from) * (distance / length) : origin;
}

Point ZR_OffsetPerpendicular(Point from, Point to, double distance) {
  const Point direction = to - from;
  return ZR_PointAlong({}, {direction.y, -direction.x}, from, distance);
}

double ZR_AngleBetweenLines(Point from1, Point to1, Point from2, Point to2) {
  const Point first = to1 - from1, second = to2 - from2;
  return (std::atan2(second.y, second.x) - std::atan2(first.y, first.x)) * (180 / std::numbers::pi);
}

Point ZR_ClosestPointOnSegment(Point point, Point a, Point b) {
  const double squared = ZR_Dot(b - a, b - a);
  if (squared == 0) return a;
  const double t = ZR_Dot(point - a, b - a) / squared;
  return t <= 0 ? a : t >= 1 ? b : ZR_Lerp(a, b, t);
}

std::optional<Point> ZR_SegmentIntersection(Point a1, Point a2, Point b1, Point b2) {
  const Point a = a2 - a1, b = b2 - b1;
  const double denominator = ZR_Cross(a, b);
  if (denominator == 0) return std::nullopt;
  const double onA = ZR_Cross(b1 - a1, b) / denominator, onB = ZR_Cross(b1 - a1, a) / denominator;
  if (!(onA >= 0 && onA <= 1 && onB >= 0 && onB <= 1)) return std::nullopt;
  return ZR_Lerp(a1, a2, onA);
}

bool ZR_SegmentsTouch(Point a1, Point a2, Point b1, Point b2) {
  if (ZR_Cross(a2 - a1, b2 - b1) != 0) return ZR_SegmentIntersection(a1, a2, b1, b2).has_value();
  const bool isOnOneLine = ZR_Cross(a2 - a1, b1 - a1) == 0 && ZR_Cross(b2 - b1, a1 - b1) == 0;
  const auto overlap = [](double p1, double p2, double q1, double q2) {
    return std::max(std::min(p1, p2), std::min(q1, q2)) <= std::min(std::max(p1, p2), std::max(q1, q2));
  };
  return isOnOneLine && overlap(a1.x, a2.x, b1.x, b2.x) && overlap(a1.y, a2.y, b1.y, b2.y);
}
