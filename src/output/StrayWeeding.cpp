#include "output/StrayWeeding.h"

#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"

namespace {

constexpr double kTouch = 0.5, kEnd = 1;  // units: a line may end at an outline, or run along it

struct Line {
  const CZR_VyrnPath* path;
  Point from, way;  // of length 1
  double length;
  CZR_DoubleRect box;
};

struct Outline {
  const CZR_VyrnObject* object;
  const CZR_VyrnPath* path;
  std::vector<Point> points{};  // made when a line comes near

  // From one side of the line to the other.
  bool Crosses(const Line& line) {
    if (!line.box.Overlaps(path->GetCurveBounds())) return false;
    if (points.empty()) points = path->Flatten({.step = 2, .apart = 0});
    double side = 0, before = 0, where = 0, crossing = 0;
    const std::size_t rounds = path->IsClosed() ? 2 : 1;  // it may begin on the line
    for (std::size_t i = 0; i < rounds * points.size(); ++i) {
      const Point at = points[i % points.size()] - line.from;
      const double away = ZR_Cross(line.way, at), along = ZR_Dot(line.way, at);
      if (i > 0 && (before < 0) != (away < 0)) crossing = std::lerp(where, along, before / (before - away));
      before = away, where = along;
      if (std::abs(away) < kTouch) continue;
      if (side * away < 0 && crossing > kEnd && crossing < line.length - kEnd) return true;
      side = away;
    }
    return false;
  }
};

std::vector<Line> LinesOf(const CZR_VyrnPath& path) {
  std::vector<Line> lines;
  const std::vector<Point> points = path.Flatten({.apart = 0});
  for (std::size_t i = 1; i < points.size(); ++i) {
    const double length = ZR_Distance(points[i - 1], points[i]);
    if (length > 0)
      lines.push_back({&path, points[i - 1], (points[i] - points[i - 1]) * (1 / length), length,
                       ZR_BoxBetween(points[i - 1], points[i])});
  }
  return lines;
}

}  // namespace

StrayWeeding ZR_FindStrayWeeding(const std::vector<CZR_VyrnObject*>& objects) {
  std::vector<Line> lines;
  std::vector<Outline> outlines;
  if (std::ranges::none_of(objects, [](const CZR_VyrnObject* object) { return ZR_IsWeeding(*object); })) return {};
  for (const CZR_VyrnObject* const object : objects) {
    std::vector<CutPath> paths;
    object->CollectCutPaths(paths);
    for (const CutPath& each : paths) {
      if (!ZR_IsFinite(each.path->GetCurveBounds())) continue;
      if (!ZR_IsWeeding(*object)) {
        outlines.push_back({object, each.path});
      } else {
        std::ranges::move(LinesOf(*each.path), std::back_inserter(lines));
      }
    }
  }
  StrayWeeding stray;
  for (Outline& outline : outlines) {
    bool isCrossed = false;
    for (const Line& line : lines) {
      if (!outline.Crosses(line)) continue;
      stray.lines.insert(line.path);
      isCrossed = true;
    }
    if (isCrossed) stray.crossed.push_back(outline.object);
  }
  return stray;
}
