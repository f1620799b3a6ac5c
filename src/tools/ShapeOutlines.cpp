#include "tools/ShapeOutlines.h"

#include <numbers>

#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "geometry/VyrnPathList.h"
#include "geometry/fitting/GreedyBezierFitter.h"

namespace {

constexpr long kMostCorners = 10'000;  // the settings file may hold anything

void AddLines(CZR_VyrnPathList& outline, std::span<const Point> corners, PathEnd end) {
  if (corners.size() < 2) return;
  for (const Point at : corners) outline.LineTo(at.x, at.y);
  outline.EndPath(end);
}

// Adds a polygon. Every second corner lies at `oddShare` of the radius: 1 makes a regular polygon, all else a star.
void AddRing(CZR_VyrnPathList& outline, Point center, Point corner, long count, double oddShare) {
  const double radius = ZR_Distance(center, corner), first = std::atan2(corner.y - center.y, corner.x - center.x);
  std::vector<Point> corners;
  Point least{radius, radius};
  for (long i = 0; i < count; ++i) {
    const double angle = first + 2 * std::numbers::pi * double(i) / double(count);
    corners.push_back(Point{std::cos(angle), std::sin(angle)} * (i % 2 ? radius * oddShare : radius));
    least = {std::min(least.x, corners.back().x), std::min(least.y, corners.back().y)};
  }
  // The outline begins at the top left of the circle's box.
  for (Point& at : corners) at = at - least + center - Point{radius, radius};
  AddLines(outline, corners, PathEnd::Close);
}

// A radius for each degree.
std::vector<double> GetRadii(double outer, const Spiral& spiral) {
  // A spiral whose turns get closer and closer would never reach its outer radius.
  constexpr double kShortestStep = 0.0002, kMostSteps = 360 * 100;
  const double steps = spiral.divergence == 1 ? std::min(360 * spiral.turns, kMostSteps) : kMostSteps;
  const double growth = (spiral.divergence - 1) / ((spiral.turns + 1) * 1e6);  // tiny: it adds up with each degree
  std::vector<double> radii{0};
  for (double k = 0, step = outer / (360 * spiral.turns); k < steps; ++k) {
    radii.push_back(radii.back() + step);
    if (growth == 0) continue;
    if (radii.end()[-2] > outer) break;
    step = std::max(kShortestStep, step + k * growth);
  }
  return radii;
}

}  // namespace

void ZR_AddTriangle(CZR_VyrnPathList& outline, const CZR_DoubleRect& box) {
  const Point corners[] = {{box.Center().x, box.top}, {box.right, box.bottom}, {box.left, box.bottom}};
  AddLines(outline, corners, PathEnd::Close);
}

void ZR_AddPolygon(CZR_VyrnPathList& outline, Point center, Point corner, long corners) {
  AddRing(outline, center, corner, std::min(corners, kMostCorners), 1);
}

void ZR_AddStar(CZR_VyrnPathList& outline, Point center, Point corner, long points, double innerShare) {
  AddRing(outline, center, corner, 2 * std::clamp(points, 0L, kMostCorners), innerShare);
}

void ZR_AddSpiral(CZR_VyrnPathList& outline, Point center, Point end, const Spiral& spiral, bool smooth) {
  constexpr double kTolerance = 0.2;
  const std::vector<double> radii = GetRadii(ZR_Distance(center, end), spiral);
  const std::size_t steps = radii.size() - 1;
  double first = std::numbers::pi / 2 - std::atan2(end.y - center.y, end.x - center.x);
  if (spiral.divergence != 1) first += double(steps % 360) * kDegree;
  std::vector<Point> points;
  for (std::size_t k = 0; k < steps; ++k) {
    const double angle = first + double(k) * (spiral.isClockwise ? kDegree : -kDegree);
    if (radii[k + 1] >= spiral.innerRadius)
      points.push_back(center + Point{std::sin(angle), std::cos(angle)} * radii[k]);
  }
  if (!smooth) return AddLines(outline, points, PathEnd::Open);
  if (auto curves = ZR_FitGreedily(points, kTolerance)) outline.AddPath(std::move(curves));
}

void ZR_AddArrow(CZR_VyrnPathList& outline, Point tip, Point to) {
  constexpr double kHeadShare = 0.3, kShaftShare = 0.5;  // of the length, of the head's width
  const auto [width, length] = to - tip;
  const double head = width / 2, shaft = head * kShaftShare, neck = length * kHeadShare;
  std::vector<Point> corners{{0, 0},           {head, neck},   {shaft, neck}, {shaft, length},
                             {-shaft, length}, {-shaft, neck}, {-head, neck}};
  if (length == 0) corners.erase(corners.begin() + 2, corners.end() - 1);  // it has no shaft
  for (Point& at : corners) at = at + tip;
  AddLines(outline, corners, PathEnd::Close);
}
