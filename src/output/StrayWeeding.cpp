#include "output/StrayWeeding.h"

#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "output/LinesOnOthers.h"

namespace {

constexpr double kTouch = 0.5, kEnd = 1;  // units: a line may end at an outline, or run along it

struct Line {
  const CZR_VyrnObject* object;
  const CZR_VyrnPath* path;
  Point from, way;  // of length 1
  double length;
  CZR_DoubleRect box;
};

struct Outline {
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

// A filled shape that was drawn over them later, so that nobody sees them.
class Cover {
 public:
  explicit Cover(const CZR_VyrnObject& object) : m_object(object) {}

  bool Hides(const Line& line) {
    if (m_object.GetTreeOrder() < line.object->GetTreeOrder() || !m_object.GetBounds().Contains(line.box)) return false;
    if (m_polygons.empty()) {
      std::vector<CutPath> paths;
      ZR_CollectCutPaths(m_object, paths);
      for (const CutPath& each : paths) {
        if (each.path->IsClosed()) m_polygons.push_back(each.path->Flatten({.step = 2}));
      }
    }
    const Point middle = line.from + line.way * (line.length / 2);
    return std::ranges::count_if(m_polygons, [middle](const auto& each) { return ZR_PolygonContains(each, middle); }) %
               2 ==
           1;
  }

 private:
  const CZR_VyrnObject& m_object;
  std::vector<std::vector<Point>> m_polygons{};  // made when a line is in its box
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

}  // namespace

void ZR_LeaveOutStrayWeeding(std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made) {
  if (std::ranges::none_of(objects, [](const CZR_VyrnObject* object) { return ZR_IsWeeding(*object); })) return;
  std::vector<Line> lines;
  std::vector<Outline> outlines;
  std::vector<Cover> covers;
  for (const CZR_VyrnObject* const object : objects) {
    std::vector<CutPath> paths;
    ZR_CollectCutPaths(*object, paths);
    if (!ZR_IsWeeding(*object) && ZR_HasVisibleFill(*object) && ZR_IsFinite(object->GetBounds()))
      covers.emplace_back(*object);
    for (const CutPath& each : paths) {
      if (!ZR_IsFinite(each.path->GetCurveBounds())) continue;
      if (!ZR_IsWeeding(*object)) {
        outlines.push_back({each.path});
      } else {
        std::ranges::move(LinesOf(*object, *each.path), std::back_inserter(lines));
      }
    }
  }
  CutPaths stray;
  for (const Line& line : lines) {
    if (std::ranges::any_of(outlines, [&line](Outline& outline) { return outline.Crosses(line); }) ||
        std::ranges::any_of(covers, [&line](Cover& cover) { return cover.Hides(line); }))
      stray.insert(line.path);
  }
  for (CZR_VyrnObject*& object : objects) {
    if (!stray.empty() && ZR_IsWeeding(*object)) object = made.emplace_back(ZR_CutWithout(*object, stray)).get();
  }
  std::erase(objects, nullptr);
}
