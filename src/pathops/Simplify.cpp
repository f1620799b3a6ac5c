#include "pathops/Simplify.h"

#include "core/threads/Parallel.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/fitting/FewerNodes.h"
#include "sweep/Path.h"

void ZR_AddSimplified(const CZR_VyrnPath& path, double tolerance, CZR_VyrnPathList& paths) {
  Sweep::Path fitted;
  fitted.Add(path);
  fitted.ConvertWithSpacing(tolerance);
  fitted.FitCurves(tolerance);
  fitted.AddTo(paths);
}

void ZR_AddInParallel(std::size_t count, std::size_t nodes, CZR_VyrnPathList& paths,
                      const std::function<void(std::size_t, CZR_VyrnPathList&)>& add) {
  constexpr std::size_t kWorthThreads = 2000;
  CZR_VyrnPathList all;
  if (nodes < kWorthThreads) {
    for (std::size_t i = 0; i < count; ++i) add(i, all);
  } else {
    std::vector<CZR_VyrnPathList> parts(count);
    ZR_RunInParallel(count, [&](std::size_t i) { add(i, parts[i]); });
    for (CZR_VyrnPathList& part : parts) part.MovePathsTo(all);
  }
  all.MovePathsTo(paths);
}

void ZR_ReplacePaths(CZR_VyrnPathList& paths, const std::function<void(const CZR_VyrnPath&, CZR_VyrnPathList&)>& add) {
  CZR_VyrnPathList old;
  paths.MovePathsTo(old);
  ZR_AddInParallel(old.GetPaths().size(), old.GetPointCount(), paths,
                   [&](std::size_t i, CZR_VyrnPathList& all) { add(*old.GetPaths()[i], all); });
}

static void AddJoined(const CZR_VyrnPath& path, double tolerance, CZR_VyrnPathList& paths) {
  const OutlineSegments outline = ZR_GetSegments(path);
  if (outline.size() < 2) return paths.AddPathCopy(path, PathCopy::ResetOriginals);
  auto joined = ZR_MakePath(ZR_JoinSegments(outline, path.IsClosed(), tolerance));
  if (path.IsClosed()) joined->Close();
  paths.AddPath(std::move(joined));
}

Replacements ZR_PlanSimplifying(ObjectSpan objects, double tolerance) {
  if (!(tolerance > 0)) tolerance = 0.01;
  ObjectList outlines;
  for (CZR_VyrnObject* object : objects) ZR_CollectLeaves(*object, outlines, false, false);
  std::erase_if(outlines, [](const CZR_VyrnObject* leaf) {
    return ZR_CarriesText(*leaf) || !ZR_IsPlainKind(*leaf) || leaf->GetPathList().GetPaths().empty();
  });
  const auto isInReach = [](const CZR_VyrnObject* leaf) { return ZR_IsInReach(leaf->GetPathList()); };
  if (!std::ranges::all_of(outlines, isInReach)) return {};
  std::vector<ObjectPtr> shapes(outlines.size());
  ZR_RunInParallel(shapes.size(), [&](std::size_t i) {
    shapes[i] = ZR_NewShape();
    ZR_AddOutline(*outlines[i], *shapes[i], RenderFlags::None);
    ZR_ReplacePaths(shapes[i]->GetPathList(), [tolerance](const CZR_VyrnPath& path, CZR_VyrnPathList& paths) {
      AddJoined(path, tolerance, paths);
    });
  });
  Replacements changes;
  for (std::size_t i = 0; i < shapes.size(); ++i) {
    const bool hasFewerNodes = shapes[i]->GetPathList().GetNodeCount() < outlines[i]->GetPathList().GetNodeCount();
    if (hasFewerNodes) changes.SetOutline(*outlines[i], std::move(shapes[i]));
  }
  return changes;
}

void ZR_Simplify(ObjectSpan objects, double tolerance) { ZR_PlanSimplifying(objects, tolerance).Apply(); }
