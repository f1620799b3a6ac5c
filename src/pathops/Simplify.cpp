#include "pathops/Simplify.h"

#include "core/settings/VyrnAppSettings.h"
#include "core/threads/Parallel.h"
#include "document/objects/VyrnObject.h"
#include "sweep/Path.h"

static constexpr std::size_t kWorthThreads = 2000;  // nodes

double ZR_GetResultTolerance() { return double(ZR_AppSettings().auto_simplify_thresh) / 100; }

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

// Those with an outline of their own, a text's letters for the text. False: one is out of reach.
static bool ListOutlines(CZR_VyrnObject& object, ObjectList& outlines) {
  const CZR_VyrnObject* const text = ZR_TextOf(object);
  for (const ObjectPtr& child : (text ? *text : object).GetChildren()) {
    if (!ListOutlines(*child, outlines)) return false;
  }
  if (object.GetKind() == ObjectKind::Path || !object.IsPlainKind() || object.GetPathList().GetPaths().empty()) {
    return true;
  }
  outlines.push_back(&object);
  return ZR_IsInReach(object.GetPathList());
}

Replacements ZR_PlanSimplifying(ObjectSpan objects, double tolerance) {
  ObjectList outlines;
  for (CZR_VyrnObject* object : objects) {
    if (!ListOutlines(*object, outlines)) return {};
  }
  std::vector<ObjectPtr> shapes(outlines.size());
  ZR_RunInParallel(shapes.size(), [&](std::size_t i) {
    shapes[i] = ZR_NewShape();
    ZR_AddOutline(*outlines[i], *shapes[i], RenderFlags::None);
    ZR_SimplifyPaths(shapes[i]->GetPathList(), tolerance);
  });
  Replacements changes;
  for (std::size_t i = 0; i < shapes.size(); ++i) changes.SetOutline(*outlines[i], std::move(shapes[i]));
  return changes;
}

void ZR_Simplify(ObjectSpan objects, double tolerance) { ZR_PlanSimplifying(objects, tolerance).Apply(); }
