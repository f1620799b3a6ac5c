#include "pathops/UniteNear.h"

#include <algorithm>

#include "core/threads/Parallel.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Booleans.h"
#include "pathops/Simplify.h"

static constexpr std::size_t kGroup = 8;

static void SortNear(std::span<CZR_VyrnObject*> objects, bool byRows) {
  if (objects.size() <= kGroup) return;
  const auto placeOf = [byRows](const CZR_VyrnObject* object) {
    const Point center = object->GetBounds().Center();
    return byRows ? center.y : center.x;
  };
  const std::size_t middle = objects.size() / 2;
  std::ranges::nth_element(objects, objects.begin() + std::ptrdiff_t(middle), {}, placeOf);
  SortNear(objects.first(middle), !byRows);
  SortNear(objects.subspan(middle), !byRows);
}

static std::size_t CountNodes(std::span<const ObjectPtr> shapes) {
  std::size_t nodes = 0;
  for (const ObjectPtr& shape : shapes) nodes += shape ? shape->GetPathList().GetPointCount() : 0;
  return nodes;
}

// Unites the members of each group to one shape. Null: that has failed.
template <class Get>
static std::vector<ObjectPtr> UniteGroups(std::size_t count, std::size_t group, Get get) {
  std::vector<ObjectPtr> united((count + group - 1) / group);
  ZR_RunInParallel(united.size(), [&](std::size_t i) {
    std::vector<ObjectPtr> shapes;
    for (std::size_t k = i * group; k < std::min(count, (i + 1) * group); ++k) {
      if (!shapes.emplace_back(get(k))) return;
    }
    ObjectList members;
    for (const ObjectPtr& shape : shapes) members.push_back(shape.get());
    united[i] = ZR_Unite(members, false);
  });
  return united;
}

ObjectPtr ZR_UniteNear(ObjectSpan objects, const std::function<ObjectPtr(const CZR_VyrnObject& object)>& make) {
  ObjectList sorted(objects.begin(), objects.end());
  SortNear(sorted, false);
  std::vector<ObjectPtr> shapes = UniteGroups(sorted.size(), kGroup, [&](std::size_t i) { return make(*sorted[i]); });
  for (std::size_t before = 0, nodes = CountNodes(shapes); shapes.size() > 1; nodes = CountNodes(shapes)) {
    const bool hardlyOverlap = before > 0 && nodes > before / 2;
    before = nodes;
    const auto take = [&](std::size_t i) { return std::move(shapes[i]); };
    shapes = UniteGroups(shapes.size(), hardlyOverlap ? shapes.size() : kGroup, take);
  }
  return shapes.empty() ? nullptr : std::move(shapes.front());
}

void ZR_SimplifyUnion(CZR_VyrnObject& shape) {
  ZR_SimplifyPaths(shape.GetPathList(), Smoothing::kUsual);
  shape.RecomputeBoundsFromPaths();
}
