#include "pathops/DoubleLines.h"

#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/VyrnPathList.h"
#include "pathops/Inputs.h"

void ZR_RemoveDoubleLines(CZR_VyrnPathList& paths, double tolerance) {
  if (!ZR_IsInReach(paths)) return;
  const auto all = paths.GetPaths();
  const auto cornerOf = [all](std::size_t i, double reach) {
    const CZR_DoubleRect& box = all[i]->GetCurveBounds();
    return ZR_BoxAround({box.left, box.top}, reach);
  };
  std::vector<CZR_DoubleRect> corners;
  for (std::size_t i = 0; i < all.size(); ++i) corners.push_back(cornerOf(i, 0));
  const BoxTree tree(corners);
  const auto rank = [all](std::size_t i) { return std::pair(all[i]->GetLength(), i); };
  std::vector<bool> isGone(all.size());
  std::vector<CZR_VyrnPath*> gone;
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (isGone[i]) continue;
    const CZR_DoubleRect& box = all[i]->GetCurveBounds();
    std::optional<std::size_t> twin;  // of several the shortest, as it has always been
    for (const std::size_t other : tree.FindOverlapping(cornerOf(i, tolerance))) {
      const CZR_DoubleRect& its = all[other]->GetCurveBounds();
      const double apart = std::max(std::abs(box.right - its.right), std::abs(box.bottom - its.bottom));
      if (other != i && !isGone[other] && apart <= tolerance && (!twin || rank(other) < rank(*twin))) twin = other;
    }
    if (!twin) continue;
    const std::size_t narrower = box.Width() > all[*twin]->GetCurveBounds().Width() ? *twin : i;
    isGone[narrower] = true;
    gone.push_back(all[narrower].get());
  }
  paths.RemovePaths(gone);
}
