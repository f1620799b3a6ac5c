// Lines by the strips of rows that they meet. What happens in a strip is found from its own lines, which fit a core's
// cache, and in memory that the next strip takes over.
#pragma once

#include <span>
#include <vector>

#include "sweep/Grid.h"

namespace Sweep {

class Strips {
 public:
  // Each line also meets the strips within that many rows below it.
  explicit Strips(std::span<const GridLine> lines, std::int32_t below = 0);

  std::size_t GetCount() const { return m_tops.size() + 1; }
  bool Has(std::size_t strip, std::int32_t row) const { return StripOf(row, strip) == strip; }
  std::span<const std::uint32_t> GetNumbers(std::size_t strip) const;  // of its lines, in order
  std::vector<GridLine> GetLines(std::size_t strip, std::span<const GridLine> all) const;

 private:
  std::size_t StripOf(std::int32_t row, std::size_t guess) const;
  template <class Visit>
  void ForEachMeeting(std::span<const GridLine> lines, std::int32_t below, Visit visit) const;

  std::vector<std::int32_t> m_tops;      // the first rows of all strips but the first
  std::vector<std::size_t> m_ends;       // of the strips' parts of the numbers
  std::vector<std::uint32_t> m_numbers;  // of lines
};

}  // namespace Sweep
