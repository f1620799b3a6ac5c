#include "cutting/jobs/Containment.h"

#include <numeric>

#include "geometry/BoxTree.h"

namespace {

constexpr std::size_t kNobody = std::size_t(-1);

struct Place {
  std::size_t parent = kNobody;
  std::size_t arrival = 0;  // there: later ones stand behind earlier ones
  friend auto operator<=>(const Place&, const Place&) = default;
};

}  // namespace

Containment ZR_FindContainment(const std::vector<CZR_DoubleRect>& boxes, const std::vector<Point>& probes,
                               const std::function<bool(std::size_t outer, std::size_t inner)>& contains) {
  const BoxTree tree(boxes);
  std::vector<Place> places(boxes.size());
  const auto placeOf = [&places](std::size_t i) { return places[i]; };
  std::size_t arrivals = 0;
  for (std::size_t next = 0; next < boxes.size(); ++next) {
    std::vector<std::size_t> near = tree.FindOverlapping(boxes[next]);
    std::erase_if(near, [next](std::size_t i) { return i >= next; });
    std::ranges::sort(near, {}, placeOf);
    const auto childrenOf = [&](std::size_t parent) {
      return std::ranges::equal_range(near, parent, {}, [&](std::size_t i) { return places[i].parent; });
    };
    const auto holds = [&](std::size_t outer, std::size_t inner) {
      return boxes[outer].Contains(probes[inner]) && contains(outer, inner);
    };

    std::size_t parent = kNobody;
    auto siblings = childrenOf(parent);
    for (auto sibling = siblings.begin(); sibling != siblings.end();) {
      if (holds(*sibling++, next)) {
        parent = sibling[-1];
        siblings = childrenOf(parent);
        sibling = siblings.begin();
      }
    }
    places[next] = {parent, ++arrivals};
    for (const std::size_t sibling : siblings) {
      if (holds(next, sibling)) places[sibling] = {next, ++arrivals};
    }
  }

  std::vector<std::size_t> all(boxes.size());
  std::iota(all.begin(), all.end(), 0);
  std::ranges::sort(all, {}, placeOf);
  Containment found{.inside = std::vector<std::vector<std::size_t>>(boxes.size())};
  for (const std::size_t i : all)
    (places[i].parent == kNobody ? found.outermost : found.inside[places[i].parent]).push_back(i);
  return found;
}
