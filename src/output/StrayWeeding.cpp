#include "output/StrayWeeding.h"

#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "output/CutResult.h"

namespace {

constexpr double kTouch = 0.5, kEnd = 1;  // units: a line may end at an outline, or run along it

struct Line {
  const CZR_VyrnObject* object;
  const CZR_VyrnPath* path;
  Point from, way;  // of length 1
  double length;
  CZR_DoubleRect box;
};

std::vector<Line> LinesOf(const CZR_VyrnObject& object, const CZR_VyrnPath& path) {
  std::vector<Line> lines;
  const std::vector<Point> points = path.Flatten({.apart = 0});
  for (std::size_t i = 1; i < points.size(); ++i) {
    const double length = ZR_Distance(points[i - 1], points[i]);
    if (length > 0)
      lines.push_back({&object, &path, points[i - 1], (points[i] - points[i - 1]) * (1 / length), length,
                       ZR_BoxBetween(points[i - 1], points[i])});
  }
  return lines;
}

// Whether an outline leads from one side of the line to the other. One that the line ends at does not, nor does one
// that touches it and turns back. So a crossing counts only once the outline is clearly on the other side.
bool Crosses(const CZR_VyrnPath& outline, const Line& line) {
  if (!line.box.Overlaps(outline.GetCurveBounds())) return false;
  const std::vector<Point> points = outline.Flatten({.step = 2, .apart = 0});
  double lastAway = 0, lastAlong = 0;                     // of the point before
  double crossing = 0;                                    // where along the line the outline crossed it last
  double clearlyAway = 0;                                 // of the last point that did not touch the line
  const std::size_t rounds = outline.IsClosed() ? 2 : 1;  // it may begin on the line
  for (std::size_t i = 0; i < rounds * points.size(); ++i) {
    const Point at = points[i % points.size()] - line.from;
    const double away = ZR_Cross(line.way, at), along = ZR_Dot(line.way, at);  // away: below 0 on one side
    if (i > 0 && (lastAway < 0) != (away < 0)) crossing = std::lerp(lastAlong, along, lastAway / (lastAway - away));
    lastAway = away;
    lastAlong = along;
    if (std::abs(away) < kTouch) continue;
    const bool hasChangedSides = clearlyAway * away < 0;
    if (hasChangedSides && crossing > kEnd && crossing < line.length - kEnd) return true;
    clearlyAway = away;
  }
  return false;
}

// Whether a filled shape was drawn over the line later.
bool Hides(const CZR_VyrnObject& shape, const Line& line) {
  return ZR_HasVisibleFill(shape) && shape.GetTreeOrder() >= line.object->GetTreeOrder() &&
         shape.GetBounds().Contains(line.box) && ZR_HoldsPoint(shape, line.from + line.way * (line.length / 2));
}

}  // namespace

void ZR_LeaveOutStrayWeeding(std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made) {
  std::vector<Line> lines;
  std::vector<const CZR_VyrnObject*> others;
  for (const CZR_VyrnObject* const object : objects) {
    if (!ZR_IsWeeding(*object)) {
      others.push_back(object);
      continue;
    }
    for (const CutPath& cut : ZR_ListCutPaths(std::array{object}))
      std::ranges::move(LinesOf(*object, *cut.path), std::back_inserter(lines));
  }
  if (lines.empty()) return;
  std::vector<CutPath> outlines = ZR_ListCutPaths(others);
  std::erase_if(outlines, [](const CutPath& cut) { return !ZR_IsFinite(cut.path->GetCurveBounds()); });
  CutPaths stray;
  for (const Line& line : lines) {
    if (std::ranges::any_of(outlines, [&line](const CutPath& cut) { return Crosses(*cut.path, line); }) ||
        std::ranges::any_of(others, [&line](const CZR_VyrnObject* shape) { return Hides(*shape, line); }))
      stray.insert(line.path);
  }
  for (CZR_VyrnObject*& object : objects) {
    if (!stray.empty() && ZR_IsWeeding(*object)) object = made.emplace_back(ZR_CutWithout(*object, stray)).get();
  }
  std::erase(objects, nullptr);
}
