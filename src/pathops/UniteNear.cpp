#include "pathops/UniteNear.h"

#include "core/threads/Parallel.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Booleans.h"
#include "pathops/Simplify.h"

ObjectPtr ZR_UniteNear(ObjectSpan objects, const std::function<ObjectPtr(const CZR_VyrnObject& object)>& make) {
  std::vector<ObjectPtr> shapes(objects.size());
  ZR_RunInParallel(objects.size(), [&](std::size_t i) { shapes[i] = make(*objects[i]); });
  ObjectList members;
  for (const ObjectPtr& shape : shapes) {
    if (!shape) return nullptr;
    members.push_back(shape.get());
  }
  return ZR_Unite(members, false);
}

void ZR_SimplifyUnion(CZR_VyrnObject& shape) {
  ZR_SimplifyPaths(shape.GetPathList(), Smoothing::kUsual);
  shape.RecomputeBoundsFromPaths();
}
