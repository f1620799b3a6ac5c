// Unions by the sweep: they are exact, and their time grows with the input.
#include <algorithm>

#include "core/threads/Parallel.h"
#include "geometry/Boxes.h"
#include "pathops/SweepPolygons.h"
#include "sweep/Slits.h"

static constexpr std::size_t kGroup = 8;  // shapes that are swept together

using Shapes = std::span<const Sweep::Shape*>;

// Has shapes that lie near each other follow each other: halves are parted by columns and rows in turns.
static void SortNear(Shapes shapes, bool byRows) {
  if (shapes.size() <= kGroup) return;
  const auto placeOf = [byRows](const Sweep::Shape* shape) {
    const Point first = shape->GetPoints().empty() ? Point() : shape->GetPoints().front();
    return byRows ? first.y : first.x;
  };
  const std::size_t middle = shapes.size() / 2;
  std::ranges::nth_element(shapes, shapes.begin() + std::ptrdiff_t(middle), {}, placeOf);
  SortNear(shapes.first(middle), !byRows);
  SortNear(shapes.subspan(middle), !byRows);
}

// Whether the shapes lie over each other in several layers, as the shadows of many dots do.
static bool AreCrowded(const std::vector<Sweep::Shape>& shapes) {
  constexpr double kLayers = 4;
  const auto boxOf = [](const Sweep::Shape& shape) {
    return ZR_UniteBoxes(shape.GetPoints(), [](Point at) { return ZR_BoxAround(at, 0); });
  };
  const CZR_DoubleRect all = ZR_UniteBoxes(shapes, boxOf);
  double covered = 0;
  for (const Sweep::Shape& shape : shapes) covered += boxOf(shape).Width() * boxOf(shape).Height();
  return covered > kLayers * all.Width() * all.Height();
}

static std::size_t CountEdges(Shapes shapes) {
  std::size_t edges = 0;
  for (const Sweep::Shape* const shape : shapes) edges += shape->GetEdges().size();
  return edges;
}

static Sweep::Shape Gather(Shapes shapes) {
  Sweep::Shape all;
  all.Reserve(CountEdges(shapes));
  for (const Sweep::Shape* const shape : shapes) all.Append(*shape);
  return all;
}

Sweep::Shape ZR_JoinNeighbours(const std::vector<Sweep::Shape>& shapes) {
  std::vector<Sweep::Shape> groups;
  std::vector<const Sweep::Shape*> left;
  for (const Sweep::Shape& shape : shapes) left.push_back(&shape);
  SortNear(left, false);
  for (bool doOverlap = AreCrowded(shapes); doOverlap && left.size() > kGroup;) {
    std::vector<Sweep::Shape> joined((left.size() + kGroup - 1) / kGroup);
    ZR_RunInParallel(joined.size(), [&](std::size_t i) {
      Sweep::Shape group = Gather(Shapes(left).subspan(i * kGroup, std::min(kGroup, left.size() - i * kGroup)));
      // A group that is out of reach stays as it is, so that the last sweep fails as well.
      if (!joined[i].SweepFrom(group, Sweep::FillRule::Positive)) joined[i] = std::move(group);
    });
    const std::size_t before = CountEdges(left);
    groups = std::move(joined);
    left.clear();
    for (const Sweep::Shape& group : groups) left.push_back(&group);
    doOverlap = CountEdges(left) < before / 2;
  }
  return Gather(left);
}

namespace ClipperBridge {

static constexpr double kJoined = kJoinedGap * kClipperScale + 1.5;  // corners were rounded

// `clean` are the areas again, each swept already.
static std::optional<IntPolygons> UniteClean(std::span<const IntPolygons> areas,
                                             const std::vector<Sweep::Shape>& clean) {
  Sweep::Shape united = ZR_JoinNeighbours(clean);
  if (!united.SweepFrom(united, Sweep::FillRule::Positive)) return std::nullopt;
  if (const Sweep::Shape patches = Sweep::FindSlits(united, clean, kJoined); !patches.GetEdges().empty()) {
    united.Append(patches);
    united.SweepFrom(united, Sweep::FillRule::Positive);
  }
  IntPolygons polygons = ZR_PolygonsOf(united);
  std::vector<const IntPolygons*> from;
  for (const IntPolygons& area : areas) from.push_back(&area);
  ZR_DropSpecks(polygons, from);
  return polygons;
}

std::optional<IntPolygons> Unite(std::span<const IntPolygons> areas, const std::vector<bool>& byWinding) {
  std::vector<Sweep::Shape> clean(areas.size());
  std::vector<char> isClean(areas.size());
  ZR_RunInParallel(areas.size(), [&](std::size_t i) {
    const bool winds = !byWinding.empty() && byWinding[i];
    isClean[i] = clean[i].SweepFrom(ZR_ShapeOf(areas[i]), winds ? Sweep::FillRule::NonZero : Sweep::FillRule::EvenOdd);
  });
  if (std::ranges::count(isClean, false) > 0) return std::nullopt;
  return areas.size() == 1 ? ZR_PolygonsOf(clean[0]) : UniteClean(areas, clean);
}

}  // namespace ClipperBridge
