// Lines that lie wholly on others.
#include <algorithm>
#include <map>

#include "geometry/Lines.h"
#include "geometry/SharedLines.h"

namespace {

bool HasSameNodes(const CZR_VyrnPath& a, const CZR_VyrnPath& b, double distance) {
  const auto isSame = [distance](const CZR_VyrnPathPoint* one, const CZR_VyrnPathPoint* other) {
    return one->GetKind() == other->GetKind() && ZR_IsNear(one->position, other->position, distance);
  };
  return std::ranges::equal(a.GetPoints(), b.GetPoints(), isSame) ||
         std::equal(a.GetPoints().begin(), a.GetPoints().end(), b.GetPoints().rbegin(), b.GetPoints().rend(), isSame);
}

// Whether two lines have the same way, with other nodes on it. One that goes to and fro on a part of the way does not:
// it is longer by more than rounded nodes make.
bool RunsAlong(const CZR_VyrnPath& a, const CZR_VyrnPath& b, double distance) {
  constexpr double kDetours = 0.01;
  if (std::abs(a.GetLength() - b.GetLength()) > kDetours * a.GetLength() + distance) return false;
  return std::ranges::any_of(ZR_FindOwnParts(std::array{&a, &b}, distance),
                             [](const auto& own) { return own && own->empty(); });
}

bool IsSame(const CZR_VyrnPath& one, const CZR_VyrnPath& other, double distance) {
  const CZR_DoubleRect &a = one.GetCurveBounds(), &b = other.GetCurveBounds();
  if (!ZR_IsNear({a.left, a.top}, {b.left, b.top}, distance) ||
      !ZR_IsNear({a.right, a.bottom}, {b.right, b.bottom}, distance))
    return false;
  if (one.IsClosed() != other.IsClosed() || one.pierce != other.pierce) return false;
  return HasSameNodes(one, other, distance) || (!one.pierce && RunsAlong(one, other, distance));
}

// A number by which boxes are looked up: the same for equal boxes, and another one for each cell of a grid.
double MixSides(const CZR_DoubleRect& box) { return box.left + 2.31 * box.top + 3.77 * box.right + 5.13 * box.bottom; }

}  // namespace

std::vector<bool> ZR_FindRepeated(std::span<const CZR_VyrnPath* const> paths, double distance) {
  const double reach = MixSides({distance, distance, distance, distance});
  std::vector<bool> repeated(paths.size());
  std::multimap<double, const CZR_VyrnPath*> kept;
  for (std::size_t i = 0; i < paths.size(); ++i) {
    const CZR_VyrnPath& path = *paths[i];
    if (!ZR_IsFinite(path.GetCurveBounds())) continue;
    const double mixed = MixSides(path.GetCurveBounds());
    const auto last = kept.upper_bound(mixed + reach);
    repeated[i] = std::any_of(kept.lower_bound(mixed - reach), last,
                              [&](const auto& each) { return IsSame(*each.second, path, distance); });
    if (!repeated[i]) kept.emplace_hint(last, mixed, &path);
  }
  return repeated;
}
