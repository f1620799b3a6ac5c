#include "pathops/DoubleLines.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

#include "geometry/VyrnPathList.h"
#include "pathops/Inputs.h"

void ZR_RemoveDoubleLines(CZR_VyrnPathList& paths, double tolerance) {
  if (!ZR_IsInReach(paths)) return;
  const auto all = paths.GetPaths();
  const auto box = [all](std::size_t i) -> const CZR_DoubleRect& { return all[i]->GetCurveBounds(); };
  const auto left = [&box](std::size_t i) { return box(i).left; };
  const auto rank = [all](std::size_t i) { return std::pair(all[i]->GetLength(), i); };
  std::vector<std::size_t> fromLeft(all.size());
  std::iota(fromLeft.begin(), fromLeft.end(), 0);
  std::ranges::sort(fromLeft, {}, left);

  std::vector<bool> gone(all.size());
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (gone[i]) continue;
    std::optional<std::size_t> twin;  // the shortest
    for (auto other = std::ranges::lower_bound(fromLeft, left(i) - tolerance, {}, left);
         other != fromLeft.end() && left(*other) <= left(i) + tolerance; ++other) {
      const CZR_DoubleRect &a = box(i), &b = box(*other);
      const double apart =
          std::max({std::abs(a.top - b.top), std::abs(a.right - b.right), std::abs(a.bottom - b.bottom)});
      if (*other != i && !gone[*other] && apart <= tolerance && (!twin || rank(*other) < rank(*twin))) twin = *other;
    }
    if (twin) gone[box(i).Width() > box(*twin).Width() ? *twin : i] = true;
  }

  CZR_VyrnPathList kept;
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (!gone[i]) kept.AddPath(all[i]->Clone());
  }
  paths.Clear();
  kept.MovePathsTo(paths);
}
