#include "output/PagePaper.h"

#include <unordered_set>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"

namespace {

constexpr double kRounding = 1;  // units

bool IsRectangle(const CZR_VyrnPath& path) {
  const CZR_DoubleRect& box = path.GetCurveBounds();
  const auto isAtEdge = [](double at, double from, double to) {
    return std::min(std::abs(at - from), std::abs(at - to)) < kRounding;
  };
  return path.GetPoints().size() >= 4 && std::ranges::all_of(path.GetPoints(), [&](const CZR_VyrnPathPoint* corner) {
           return isAtEdge(corner->position.x, box.left, box.right) &&
                  isAtEdge(corner->position.y, box.top, box.bottom);
         });
}

bool IsPaperOf(const CZR_VyrnObject& file, const CZR_VyrnObject& shape) {
  const auto& paths = shape.GetPathList().GetPaths();
  return shape.GetKind() == ObjectKind::Shape && shape.GetOwn(Attributes::FillType) == FillType::Color &&
         shape.GetOwn(Attributes::FillColor).IsWhite() && !ZR_HasVisibleStroke(shape) && paths.size() == 1 &&
         IsRectangle(*paths[0]) && ZR_Inset(shape.GetBounds(), -kRounding).Contains(file.GetBounds());
}

}  // namespace

std::vector<const CZR_VyrnObject*> ZR_FindPagePaper(const CZR_VyrnPage& page,
                                                    const std::vector<CZR_VyrnObject*>& objects) {
  if (!page.prints.empty() || page.GetDocument().GetCutPlan().showsMarks || !page.GetColor().IsWhite()) return {};
  std::unordered_set<std::int64_t> places;
  page.GetRoot().Walk([&places](const CZR_VyrnObject& file) {
    if (!file.IsGroup() || file.GetOwn(Attributes::Library).empty()) return true;
    std::vector<std::int64_t> papers;
    bool hasDesign = false;
    file.Walk([&](const CZR_VyrnObject& each) {
      if (each.IsGroup() || hasDesign) return;
      hasDesign = !IsPaperOf(file, each);
      if (!hasDesign) papers.push_back(each.GetTreeOrder());
    });
    if (hasDesign) places.insert(papers.begin(), papers.end());
    return false;
  });
  std::vector<const CZR_VyrnObject*> found(objects.begin(), objects.end());
  std::erase_if(found, [&places](const CZR_VyrnObject* object) { return !places.contains(object->GetTreeOrder()); });
  return found;
}
