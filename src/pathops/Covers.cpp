#include "pathops/Covers.h"

Covers::Covers(std::vector<const IntPolygons*> areas) : m_areas(std::move(areas)) {
  for (std::size_t count = m_areas.size(); count > 1;) m_unions.emplace_back(count = (count + 1) / 2);
}

const IntPolygons* Covers::Unite(std::size_t level, std::size_t number) const {
  if (level == 0) return m_areas[number];
  Union& its = m_unions[level - 1][number];
  std::call_once(its.once, [&] {
    const std::size_t below = level == 1 ? m_areas.size() : m_unions[level - 2].size();
    std::vector<IntPolygons> halves;
    for (std::size_t i = 2 * number; i < std::min(2 * number + 2, below); ++i) {
      const IntPolygons* const half = Unite(level - 1, i);
      if (half) halves.push_back(*half);
      if (!half && level > 1) return;  // it has failed
    }
    its.area = ClipperBridge::UniteAgain(std::move(halves));
  });
  return its.area ? &*its.area : nullptr;
}

struct Covers::Search {
  void Visit(std::size_t level, std::size_t number, std::span<const std::size_t> near) {
    constexpr std::size_t kOneOf = 4;  // if fewer are near, their union is longer than they are
    const auto wanted = std::size_t(std::ranges::count_if(near, isWanted));
    if (wanted == 0) return;
    const bool isUnion = doUnite && wanted == near.size() && wanted > 1 && wanted * kOneOf >= std::size_t(1) << level;
    const IntPolygons* const area = level == 0 || isUnion ? covers.Unite(level, number) : nullptr;
    if (area) found.push_back(area);
    if (area || level == 0) return;
    const auto middle = std::ranges::lower_bound(near, (2 * number + 1) << (level - 1));
    Visit(level - 1, 2 * number, {near.begin(), middle});
    Visit(level - 1, 2 * number + 1, {middle, near.end()});
  }

  const Covers& covers;
  const std::function<bool(std::size_t)>& isWanted;
  bool doUnite;
  std::vector<const IntPolygons*> found{};
};

std::vector<const IntPolygons*> Covers::Find(std::span<const std::size_t> near,
                                             const std::function<bool(std::size_t)>& isWanted) const {
  constexpr std::ptrdiff_t kSome = 8;  // fewer are not worth it
  Search search{*this, isWanted, std::ranges::count_if(near, isWanted) >= kSome};
  search.Visit(m_unions.size(), 0, near);
  return std::move(search.found);
}
