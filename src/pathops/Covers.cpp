#include "pathops/Covers.h"

#include "pathops/SweepPolygons.h"
#include "sweep/Slits.h"

using ClipperBridge::CountPoints;

static constexpr std::size_t kMany = 10'000;  // nodes: from here on the sweep is faster than Clipper
static constexpr std::size_t kEach = 4;       // areas of a union

static std::size_t SizeOf(std::size_t level) { return level == 0 ? 1 : kEach * SizeOf(level - 1); }

// Gives the rest of an area. The covers do not cross themselves, but may lie on each other.
static std::optional<IntPolygons> FindRest(const IntPolygons& area, const IntPolygons& covers) {
  std::optional<IntPolygons> rest;
  if (CountPoints(area) + CountPoints(covers) < kMany) {
    rest = ClipperBridge::Clip(area, covers, BoolOp::Difference, ClipperBridge::Filled::NonZero);
  } else {
    Sweep::Shape both = ZR_ShapeOf(area);
    both.Append(ZR_Reversed(ZR_ShapeOf(covers)));
    if (both.SweepFrom(both, Sweep::FillRule::Positive)) rest = ZR_PolygonsOf(both);
  }
  if (rest) ZR_DropSpecks(*rest, {&area, &covers});
  return rest;
}

// Narrow gaps between two covers are filled. Between a cover and the area's own edge, more than a gap is seen.
std::optional<IntPolygons> Covers::Subtract(const IntPolygons& area, const std::vector<IntPolygons>& covers) {
  constexpr double kGap = kJoinedGap * kClipperScale + 4;  // corners are rounded
  IntPolygons all;
  for (const IntPolygons& cover : covers) all.insert(all.end(), cover.begin(), cover.end());
  auto rest = FindRest(area, all);
  if (!rest || rest->empty() || covers.size() == 1) return rest;
  std::vector<Sweep::Shape> each;
  for (const IntPolygons& cover : covers) each.push_back(ZR_ShapeOf(cover));
  const IntPolygons gaps = ZR_PolygonsOf(Sweep::FindSlits(ZR_Reversed(ZR_ShapeOf(*rest)), each, kGap));
  return gaps.empty() ? std::move(rest) : FindRest(*rest, gaps);
}

Covers::Covers(std::vector<const IntPolygons*> areas) : m_areas(std::move(areas)) {
  for (std::size_t count = m_areas.size(); count > 1;) m_unions.emplace_back(count = (count + kEach - 1) / kEach);
}

const IntPolygons* Covers::Unite(std::size_t level, std::size_t number) const {
  if (level == 0) return m_areas[number];
  Union& its = m_unions[level - 1][number];
  std::call_once(its.once, [&] {
    const std::size_t below = level == 1 ? m_areas.size() : m_unions[level - 2].size();
    std::vector<IntPolygons> parts;
    for (std::size_t i = kEach * number; i < std::min(kEach * (number + 1), below); ++i) {
      const IntPolygons* const part = Unite(level - 1, i);
      if (part) parts.push_back(*part);
      if (!part && level > 1) return;  // it has failed
    }
    its.area = ClipperBridge::UniteAgain(std::move(parts));
  });
  return its.area ? &*its.area : nullptr;
}

// Goes down from the union of all areas, and takes each union of which all areas are wanted.
struct Covers::Search {
  void Visit(std::size_t level, std::size_t number, std::span<const std::size_t> near) {
    constexpr std::size_t kOneOf = 4;  // if fewer are near, their union is longer than they are
    const auto wanted = std::size_t(std::ranges::count_if(near, isWanted));
    if (wanted == 0) return;
    const bool isUnion = wanted == near.size() && wanted > 1 && wanted * kOneOf >= SizeOf(level);
    const IntPolygons* const area = level == 0 || isUnion ? covers.Unite(level, number) : nullptr;
    if (area) found.push_back(area);
    if (area || level == 0) return;
    for (std::size_t part = kEach * number; !near.empty(); ++part) {
      const auto count = std::size_t(std::ranges::lower_bound(near, (part + 1) * SizeOf(level - 1)) - near.begin());
      Visit(level - 1, part, near.first(count));
      near = near.subspan(count);
    }
  }

  const Covers& covers;
  const std::function<bool(std::size_t)>& isWanted;
  std::vector<const IntPolygons*> found{};
};

std::vector<const IntPolygons*> Covers::Find(std::span<const std::size_t> near,
                                             const std::function<bool(std::size_t)>& isWanted) const {
  Search search{*this, isWanted};
  search.Visit(m_unions.size(), 0, near);
  return std::move(search.found);
}
