#include "pathops/Simplify.h"

#include "core/threads/Parallel.h"
#include "document/objects/VyrnObject.h"
#include "sweep/Path.h"

static constexpr std::size_t kWorthThreads = 2000;  // nodes

bool ZR_SimplifyPaths(CZR_VyrnPathList& paths, double tolerance) {
  if (!ZR_IsInReach(paths)) return false;
  if (!(tolerance > 0)) tolerance = 0.01;
  std::vector<Sweep::Path> fitted(paths.GetPaths().size());
  const auto fit = [&](std::size_t i) {
    fitted[i].Add(*paths.GetPaths()[i]);
    fitted[i].ConvertWithSpacing(tolerance);
    fitted[i].FitCurves(tolerance);
  };
  if (paths.GetPointCount() < kWorthThreads) {
    for (std::size_t i = 0; i < fitted.size(); ++i) fit(i);
  } else {
    ZR_RunInParallel(fitted.size(), fit);
  }
  CZR_VyrnPathList simplified;
  for (const Sweep::Path& path : fitted) path.AddTo(simplified);
  paths.Clear();
  simplified.MovePathsTo(paths);
  return true;
}

static bool Plan(CZR_VyrnObject& object, double tolerance, Replacements& changes) {
  const CZR_VyrnObject* const text = ZR_TextOf(object);
  for (const ObjectPtr& child : (text ? *text : object).GetChildren()) {
    if (!Plan(*child, tolerance, changes)) return false;
  }
  if (object.GetKind() == ObjectKind::Path || !object.IsPlainKind() || object.GetPathList().GetPaths().empty()) {
    return true;
  }
  if (!ZR_IsInReach(object.GetPathList())) return false;
  ObjectPtr shape = ZR_NewShape();
  ZR_AddOutline(object, *shape, RenderFlags::None);
  ZR_SimplifyPaths(shape->GetPathList(), tolerance);
  changes.SetOutline(object, std::move(shape));
  return true;
}

Replacements ZR_PlanSimplifying(ObjectSpan objects, double tolerance) {
  Replacements changes;
  for (CZR_VyrnObject* object : objects) {
    if (!Plan(*object, tolerance, changes)) return {};
  }
  return changes;
}

void ZR_Simplify(ObjectSpan objects, double tolerance) { ZR_PlanSimplifying(objects, tolerance).Apply(); }
