// Finds what is seen of areas that lie on each other, in one sweep over all of them.
#pragma once

#include <functional>
#include <optional>

#include "sweep/Shape.h"

namespace Sweep {

struct SeenArea {
  Shape shape{};
  std::vector<std::uint32_t> sides{};  // for each edge the number of the area whose edge it is: its own, or a cover's
  double hidden = 0;                   // the length of its own edges that are not seen, in steps
};

// The areas that lie on one another at a place, by their numbers: the front one has the highest. A bit for each takes
// little memory also where thousands lie within each other.
class Pile {
 public:
  bool Has(std::size_t area) const { return area / 64 < m_bits.size() && (m_bits[area / 64] >> area % 64 & 1) != 0; }
  std::optional<std::uint32_t> FindBehind(std::size_t area) const;  // the next one
  void Toggle(std::size_t area);                                    // adds it, or takes it out
  friend Pile operator^(Pile a, const Pile& b);                     // the areas that only one of them has

 private:
  std::vector<std::uint64_t> m_bits;
};

// The caller's rule of what hides what: puts those areas of a pile that are seen into `seen`, which is empty. It is
// asked on many threads.
using ListSeen = std::function<void(const Pile& pile, Pile& seen)>;

// Gives what is seen of each of the areas, which are clean. Nothing: all of it is.
std::vector<std::optional<SeenArea>> FindSeen(std::span<const Shape> areas, const ListSeen& listSeen);

}  // namespace Sweep
