#include "cutting/jobs/OnPrint.h"

#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Lines.h"

static std::vector<const CZR_VyrnPath*> FindContours(const std::vector<CZR_VyrnObject*>& objects) {
  std::vector<CutPath> paths;
  for (const CZR_VyrnObject* const object : objects) {
    if (object->GetCutDrawType().value == CutDrawType::PrintCutCut) object->CollectCutPaths(paths);
  }
  std::vector<const CZR_VyrnPath*> contours;
  for (const CutPath& each : paths) {
    if (each.path->IsClosed() && ZR_IsFinite(each.path->GetCurveBounds())) contours.push_back(each.path);
  }
  return contours;
}

// Who has given it a preset, or another tool, means it to be cut, as the inner lines of a sheet of stickers are.
static bool IsPlain(const CZR_VyrnObject& object) {
  return object.GetCutDrawType().value == CutDrawType::Cut && !object.GetCutPreset().value &&
         object.GetTool().value == 0;
}

std::vector<const CZR_VyrnObject*> ZR_FindOnPrint(const std::vector<CZR_VyrnObject*>& objects) {
  const std::vector<const CZR_VyrnPath*> contours = FindContours(objects);
  std::vector<const CZR_VyrnObject*> found;
  if (contours.empty()) return found;
  std::vector<CZR_DoubleRect> boxes;
  for (const CZR_VyrnPath* const contour : contours) boxes.push_back(contour->GetCurveBounds());
  const BoxTree tree(boxes);
  std::vector<std::vector<Point>> polygons(contours.size());  // made when something lies in their box
  const auto holds = [&](std::size_t contour, const CZR_VyrnPath& path) {
    std::vector<Point>& polygon = polygons[contour];
    if (polygon.empty()) polygon = contours[contour]->Flatten({.step = 2});
    return boxes[contour].Contains(path.GetCurveBounds()) && ZR_PolygonContains(polygon, path.Flatten({.step = 5}));
  };
  for (const CZR_VyrnObject* const object : objects) {
    if (!IsPlain(*object) || !ZR_IsFinite(object->GetBounds())) continue;
    std::vector<CutPath> paths;
    object->CollectCutPaths(paths);
    const std::vector<std::size_t> around = tree.FindOverlapping(object->GetBounds());
    const bool isOnPrint = std::ranges::any_of(around, [&](std::size_t contour) {
      return std::ranges::all_of(paths, [&](const CutPath& each) { return holds(contour, *each.path); });
    });
    if (isOnPrint) found.push_back(object);
  }
  return found;
}
