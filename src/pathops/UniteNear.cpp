#include "pathops/UniteNear.h"

#include <algorithm>
#include <iterator>

#include "core/threads/Parallel.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Booleans.h"
#include "pathops/Simplify.h"

static constexpr std::size_t kGroup = 8;

static void SortNear(std::span<ObjectPtr> shapes, bool byRows) {
  if (shapes.size() <= kGroup) return;
  const auto placeOf = [byRows](const ObjectPtr& shape) {
    const Point center = shape->GetPathList().GetNodeBounds().Center();
    return byRows ? center.y : center.x;
  };
  const std::size_t middle = shapes.size() / 2;
  std::ranges::nth_element(shapes, shapes.begin() + std::ptrdiff_t(middle), {}, placeOf);
  SortNear(shapes.first(middle), !byRows);
  SortNear(shapes.subspan(middle), !byRows);
}

static std::size_t CountNodes(std::span<const ObjectPtr> shapes) {
  std::size_t nodes = 0;
  for (const ObjectPtr& shape : shapes) nodes += shape->GetPathList().GetPointCount();
  return nodes;
}

static ObjectPtr Unite(std::span<const ObjectPtr> shapes) {
  ObjectList objects;
  for (const ObjectPtr& shape : shapes) objects.push_back(shape.get());
  return ZR_Unite(objects, false);
}

ObjectPtr ZR_UniteNear(std::vector<ObjectPtr> shapes) {
  SortNear(shapes, false);
  for (std::size_t before = 0, nodes = CountNodes(shapes); shapes.size() > kGroup; nodes = CountNodes(shapes)) {
    if (before > 0 && nodes > before / 2) break;  // they hardly overlap any more
    before = nodes;
    std::vector<ObjectPtr> groups((shapes.size() + kGroup - 1) / kGroup);
    ZR_RunInParallel(groups.size(), [&](std::size_t i) {
      const auto group = std::span(shapes).subspan(i * kGroup, std::min(kGroup, shapes.size() - i * kGroup));
      groups[i] = Unite(group);
      if (groups[i]) std::ranges::fill(group, nullptr);
    });
    std::erase(shapes, nullptr);  // what has failed is left for the end, which then fails, too
    std::erase(groups, nullptr);
    std::ranges::move(groups, std::back_inserter(shapes));
  }
  return Unite(shapes);
}

void ZR_SimplifyUnion(CZR_VyrnObject& shape) {
  ZR_SimplifyPaths(shape.GetPathList(), ZR_GetResultTolerance());
  shape.RecomputeBoundsFromPaths();
}
