// Unions by the sweep: they are exact, and their time grows with the input.
#include <algorithm>

#include "core/threads/Parallel.h"
#include "pathops/SweepPolygons.h"
#include "sweep/Slits.h"

namespace ClipperBridge {

std::optional<IntPolygons> Unite(std::span<const IntPolygons> areas, const std::vector<bool>& byWinding) {
  constexpr double kJoined = kJoinedGap * kClipperScale + 1.5;  // corners were rounded
  std::vector<Sweep::Shape> clean(areas.size());
  std::vector<char> isClean(areas.size());
  ZR_RunInParallel(areas.size(), [&](std::size_t i) {
    const bool winds = !byWinding.empty() && byWinding[i];
    isClean[i] = clean[i].SweepFrom(ZR_ShapeOf(areas[i]), winds ? Sweep::FillRule::NonZero : Sweep::FillRule::EvenOdd);
  });
  if (std::ranges::count(isClean, false) > 0) return std::nullopt;
  if (areas.size() == 1) return ZR_PolygonsOf(clean[0]);

  Sweep::Shape united;
  for (const Sweep::Shape& area : clean) united.Append(area);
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

}  // namespace ClipperBridge
