#include "geometry/SameLines.h"

#include <algorithm>
#include <map>
#include <optional>

#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"

namespace {

// Where one of them lies on the other is looked up in the other's boxes.
class Trace {
 public:
  explicit Trace(const CZR_VyrnPath& path) : m_points(path.Flatten({.step = GetStep(path), .apart = 0})) {
    std::vector<CZR_DoubleRect> boxes;
    for (std::size_t i = 1; i < m_points.size(); ++i) {
      boxes.push_back(ZR_BoxBetween(m_points[i - 1], m_points[i]));
      m_length += ZR_Distance(m_points[i - 1], m_points[i]);
    }
    m_segments.emplace(boxes);
  }

  bool IsSame(const Trace& other, double distance) const {
    constexpr double kDetours = 0.01;  // of noise in the nodes: who goes twice along a part is longer by more
    if (std::abs(m_length - other.m_length) > kDetours * m_length + distance) return false;
    return LiesOn(other, distance) && other.LiesOn(*this, distance);
  }

 private:
  static double GetStep(const CZR_VyrnPath& path) {
    const CZR_DoubleRect& box = path.GetCurveBounds();
    return std::clamp(std::max(box.Width(), box.Height()) / 100, 0.05, 1.0);
  }

  bool LiesOn(const Trace& other, double distance) const {
    const auto has = [&](Point at) {
      return std::ranges::any_of(other.m_segments->FindOverlapping(ZR_BoxAround(at, distance)), [&](std::size_t i) {
        return ZR_DistanceToSegment(at, other.m_points[i], other.m_points[i + 1]) <= distance;
      });
    };
    for (std::size_t i = 1; i < m_points.size(); ++i) {
      if (!has(m_points[i]) || !has(ZR_MidPoint(m_points[i - 1], m_points[i]))) return false;
    }
    return !m_points.empty() && has(m_points.front());
  }

  std::vector<Point> m_points;
  std::optional<BoxTree> m_segments;
  double m_length = 0;
};

bool HasSameNodes(const CZR_VyrnPath& a, const CZR_VyrnPath& b, double distance) {
  const auto isSame = [distance](const CZR_VyrnPathPoint* one, const CZR_VyrnPathPoint* other) {
    return one->GetKind() == other->GetKind() && ZR_IsNear(one->position, other->position, distance);
  };
  return std::ranges::equal(a.GetPoints(), b.GetPoints(), isSame) ||
         std::equal(a.GetPoints().begin(), a.GetPoints().end(), b.GetPoints().rbegin(), b.GetPoints().rend(), isSame);
}

struct Kept {
  const CZR_VyrnPath* path;
  std::optional<Trace> trace{};  // made for the first one that is compared by it
};

bool IsSame(Kept& kept, const CZR_VyrnPath& path, std::optional<Trace>& trace, double distance) {
  const CZR_DoubleRect &a = kept.path->GetCurveBounds(), &b = path.GetCurveBounds();
  if (!ZR_IsNear({a.left, a.top}, {b.left, b.top}, distance) ||
      !ZR_IsNear({a.right, a.bottom}, {b.right, b.bottom}, distance))
    return false;
  if (kept.path->IsClosed() != path.IsClosed() || kept.path->pierce != path.pierce) return false;
  if (HasSameNodes(*kept.path, path, distance)) return true;
  if (path.pierce) return false;
  if (!kept.trace) kept.trace.emplace(*kept.path);
  if (!trace) trace.emplace(path);
  return kept.trace->IsSame(*trace, distance);
}

// Near for boxes that are: of a grid's or a column's, few others are.
double MixSides(const CZR_DoubleRect& box) { return box.left + 2.31 * box.top + 3.77 * box.right + 5.13 * box.bottom; }

}  // namespace

std::vector<bool> ZR_FindRepeated(std::span<const CZR_VyrnPath* const> paths, double distance) {
  const double reach = MixSides({distance, distance, distance, distance});
  std::vector<bool> repeated(paths.size());
  std::multimap<double, Kept> kept;
  for (std::size_t i = 0; i < paths.size(); ++i) {
    const CZR_VyrnPath& path = *paths[i];
    if (!ZR_IsFinite(path.GetCurveBounds())) continue;
    const double mixed = MixSides(path.GetCurveBounds());
    std::optional<Trace> trace;
    const auto last = kept.upper_bound(mixed + reach);
    repeated[i] = std::any_of(kept.lower_bound(mixed - reach), last,
                              [&](auto& each) { return IsSame(each.second, path, trace, distance); });
    if (!repeated[i]) kept.emplace_hint(last, mixed, Kept{&path, std::move(trace)});
  }
  return repeated;
}
