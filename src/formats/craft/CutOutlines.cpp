#include "formats/craft/CutOutlines.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/verbs/Arrange.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "pathops/Inputs.h"

std::vector<CZR_VyrnObject*> ZR_PrepareForCutting(const CZR_VyrnPage& page, CZR_VyrnOutputPrep& prep) {
  prep.AddCuttableObjects(&page);
  prep.Process({.area = ZR_GetOrientedUsableArea(page.GetDocument().GetMat()), .smoothWelded = true});
  std::vector<CZR_VyrnObject*> objects;
  prep.CollectPaths(objects);
  return objects;
}

bool ZR_HasAnythingToCut(const CZR_VyrnPage& page) {
  CZR_VyrnOutputPrep prep;
  prep.AddCuttableObjects(&page);
  prep.Process({.area = ZR_GetOrientedUsableArea(page.GetDocument().GetMat()), .weld = false, .dash = false});
  std::vector<CZR_VyrnObject*> objects;
  prep.CollectPaths(objects);
  return !ZR_GetCutOutlines(objects).empty();
}

bool ZR_IsBeyondReach(const CZR_VyrnPage& page) {
  constexpr double kRounding = 0.01;  // units: what lies on the edge is in reach
  CZR_VyrnOutputPrep prep;
  prep.AddCuttableObjects(&page);
  prep.Process({.weld = false, .crop = false, .dash = false});
  std::vector<CZR_VyrnObject*> objects;
  prep.CollectPaths(objects);
  const CZR_DoubleRect reach = ZR_ScaledBox(ZR_GetOrientedUsableArea(page.GetDocument().GetMat()), kUnitsPerInch);
  return std::ranges::any_of(ZR_GetCutOutlines(objects), [&](const CutOutline& outline) {
    return !ZR_Inset(reach, -kRounding).Contains(outline.path.GetCurveBounds());
  });
}

std::vector<CutOutline> ZR_GetCutOutlines(std::span<CZR_VyrnObject* const> objects) {
  std::vector<CutOutline> outlines;
  for (const CZR_VyrnObject* object : objects) {
    if (!ZR_IsInReach(object->GetRenderPathList(RenderFlags::All))) continue;
    std::vector<CutPath> paths;
    object->CollectCutPaths(paths);
    for (const CutPath& each : paths) {
      if (each.path->GetPointCount() > 1 || each.path->pierce) outlines.push_back({*object, *each.path});
    }
  }
  return outlines;
}

CZR_DoubleRect ZR_BoundsOf(std::span<const CutOutline> outlines) {
  return ZR_UniteBoxes(outlines, [](const CutOutline& outline) { return outline.path.GetCurveBounds(); });
}
