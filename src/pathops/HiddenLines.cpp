#include "pathops/HiddenLines.h"

#include <optional>

#include "document/objects/ObjectCollect.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/AreaMap.h"
#include "geometry/BoxTree.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "pathops/SeenShapes.h"

namespace {

constexpr double kStep = 0.5 / 25.4 * kUnitsPerInch;  // a line that runs along an edge is not hidden

std::vector<Point> PointsOn(const CZR_VyrnObject& object) {
  constexpr double kMost = 10'000;  // of one side
  std::vector<Point> points;
  for (const auto& path : object.GetRenderPathList(RenderFlags::All).GetPaths()) {
    const std::vector<Point> line = path->Flatten({.step = kStep});
    for (std::size_t i = 1; i < line.size(); ++i) {
      const double steps = std::min(std::ceil(ZR_Distance(line[i - 1], line[i]) / kStep), kMost);
      for (double step = 0; step < steps; ++step)
        points.push_back(line[i - 1] + (line[i] - line[i - 1]) * (step / steps));
    }
  }
  return points;
}

AreaMap MapOf(const CZR_VyrnObject& shape) {
  std::vector<AreaMap::Edge> edges;
  for (const auto& path : shape.GetRenderPathList(RenderFlags::All).GetPaths()) {
    const std::vector<Point> polygon = path->Flatten({.step = 2 * kStep});
    for (std::size_t i = 0; i < polygon.size(); ++i) edges.emplace_back(polygon[i], polygon[(i + 1) % polygon.size()]);
  }
  return AreaMap(std::move(edges));
}

}  // namespace

ObjectList ZR_FindPartlyHiddenLines(ObjectSpan objects) {
  constexpr std::size_t kMany = 4;  // of these steps
  ObjectList shapes, lines;
  std::vector<CZR_DoubleRect> boxes;
  for (CZR_VyrnObject* const object : objects) {
    const bool isLine = !ZR_HasVisibleFill(*object) && ZR_HasVisibleStroke(*object) &&
                        object->GetKind() != ObjectKind::Dash &&
                        object->GetOwn(Attributes::CutDrawType) != CutDrawType::Score;
    if (isLine) lines.push_back(object);
    if (!ZR_HidesOthers(*object)) continue;
    shapes.push_back(object);
    boxes.push_back(object->GetRenderPathList(RenderFlags::All).GetCurveBounds());
  }
  if (shapes.empty()) return {};
  const BoxTree tree(boxes);
  std::vector<std::optional<AreaMap>> areas(shapes.size());
  std::erase_if(lines, [&](const CZR_VyrnObject* line) {
    std::vector<Point> points;
    for (const std::size_t place : tree.FindOverlapping(line->GetBounds())) {
      if (shapes[place]->GetTreeOrder() <= line->GetTreeOrder()) continue;
      if (points.empty()) points = PointsOn(*line);
      if (!areas[place]) areas[place] = MapOf(*shapes[place]);
      std::size_t hidden = 0, outside = 0;
      for (const Point at : points) {
        if (!areas[place]->HasEdgeAt(at, kStep)) ++(areas[place]->Contains(at) ? hidden : outside);
      }
      if (hidden >= kMany && outside >= kMany) return false;
    }
    return true;
  });
  return lines;
}
