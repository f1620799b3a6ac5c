#include "pathops/SweepPolygons.h"

#include <algorithm>
#include <cmath>

#include "core/threads/Parallel.h"

using ClipperLib::IntPoint;

static constexpr double kGrid = Sweep::Shape::kGrid;

void ZR_AddPolygon(const IntPolygon& polygon, Sweep::Shape& shape) {
  const std::size_t first = shape.GetPoints().size(), count = polygon.size();
  for (const IntPoint at : polygon) shape.AppendPoint({double(at.X) / kGrid, double(at.Y) / kGrid});
  for (std::size_t i = 0; i < count; ++i) shape.AppendEdge(first + (i + 1) % count, first + i);
}

Sweep::Shape ZR_ShapeOf(const IntPolygons& polygons) {
  Sweep::Shape shape;
  shape.Reserve(ClipperBridge::CountPoints(polygons));
  for (const IntPolygon& polygon : polygons) ZR_AddPolygon(polygon, shape);
  return shape;
}

IntPolygons ZR_PolygonsOf(const Sweep::Shape& shape) {
  constexpr double kOnLine = 0.2;  // steps: the sweep bends lines through the points that they pass
  IntPolygons polygons;
  shape.VisitRings([&polygons](std::span<const Point> ring) {
    IntPolygon& polygon = polygons.emplace_back();
    polygon.reserve(ring.size());
    for (const Point at : ring) polygon.emplace_back(std::llround(at.x * kGrid), std::llround(at.y * kGrid));
  });
  ClipperLib::CleanPolygons(polygons, kOnLine);
  std::erase_if(polygons, [](const IntPolygon& polygon) { return polygon.empty(); });
  ClipperLib::ReversePaths(polygons);
  return polygons;
}

Sweep::Shape ZR_Reversed(const Sweep::Shape& shape) {
  Sweep::Shape reversed;
  for (const Point at : shape.GetPoints()) reversed.AppendPoint(at);
  for (const auto [start, end] : shape.GetEdges()) reversed.AppendEdge(end, start);
  return reversed;
}

// A frame that lowers the windings by one everywhere in the box.
static void AppendNegativeFrame(const CZR_DoubleRect& box, Sweep::Shape& shape) {
  const std::size_t first = shape.GetPoints().size();
  for (const Point at :
       {Point{box.left, box.bottom}, Point{box.left, box.top}, Point{box.right, box.top}, Point{box.right, box.bottom}})
    shape.AppendPoint(at);
  for (std::size_t i = 0; i < 4; ++i) shape.AppendEdge(first + i, first + (i + 1) % 4);
}

static CZR_DoubleRect FrameAround(const Sweep::Shape& shape) {
  CZR_DoubleRect box;
  for (const Point at : shape.GetPoints()) box.Include(at);
  return {box.left - 1, box.top - 1, box.right + 1, box.bottom + 1};
}

std::optional<IntPolygons> ZR_CombineBySweep(const IntPolygons& a, const IntPolygons& b, BoolOp op) {
  Sweep::Shape areas[2];
  bool isClean[2];
  ZR_RunInParallel(
      2, [&](std::size_t i) { isClean[i] = areas[i].SweepFrom(ZR_ShapeOf(i == 0 ? a : b), Sweep::FillRule::EvenOdd); });
  if (!isClean[0] || !isClean[1]) return std::nullopt;
  Sweep::Shape both = areas[0];
  both.Append(op == BoolOp::Difference ? ZR_Reversed(areas[1]) : areas[1]);
  // Where only one of the areas is, the frame takes the winding down to 0.
  if (op == BoolOp::Intersection) AppendNegativeFrame(FrameAround(both), both);
  const Sweep::FillRule rule = op == BoolOp::Xor ? Sweep::FillRule::EvenOdd : Sweep::FillRule::Positive;
  if (!both.SweepFrom(both, rule)) return std::nullopt;
  return ZR_PolygonsOf(both);
}

void ZR_DropSpecks(IntPolygons& made, const std::vector<const IntPolygons*>& from, double size) {
  const auto isSpeck = [steps = size * kClipperScale](const IntPolygon& polygon) {
    const CZR_DoubleRect box = ClipperBridge::BoxOf(polygon);
    return box.Width() < steps && box.Height() < steps;
  };
  const auto isBefore = [](IntPoint a, IntPoint b) { return a.X != b.X ? a.X < b.X : a.Y < b.Y; };
  IntPolygon given;  // the corners of those that were there before
  for (const IntPolygons* polygons : from) {
    for (const IntPolygon& polygon : *polygons) {
      if (!polygon.empty() && isSpeck(polygon)) given.insert(given.end(), polygon.begin(), polygon.end());
    }
  }
  std::ranges::sort(given, isBefore);
  std::erase_if(made, [&](const IntPolygon& polygon) {
    const auto isGiven = [&](IntPoint at) { return std::ranges::binary_search(given, at, isBefore); };
    return polygon.empty() || (isSpeck(polygon) && !std::ranges::any_of(polygon, isGiven));
  });
}
