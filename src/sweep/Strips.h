// Divides lines by horizontal strips. The crossings in a strip are found from its own lines only, which fit into a
// core's cache, and in memory that is used again for the next strip.
#pragma once

#include <span>
#include <vector>

#include "sweep/Grid.h"

namespace Sweep {

class Strips {
 public:
  // A line also belongs to strips that begin up to `below` rows under it.
  explicit Strips(std::span<const GridLine> lines, std::int32_t below = 0);

  std::size_t GetCount() const { return m_tops.size() + 1; }
  bool Has(std::size_t strip, std::int32_t row) const {
    return (strip == 0 || row >= m_tops[strip - 1]) && (strip == m_tops.size() || row < m_tops[strip]);
  }
  std::span<const std::uint32_t> GetNumbers(std::size_t strip) const;  // the numbers of the strip's lines, in order
  std::vector<GridLine> GetLines(std::size_t strip, std::span<const GridLine> all) const;

 private:
  // The guess is the strip of the line before: most lines are in the same one.
  std::size_t StripOf(std::int32_t row, std::size_t guess) const {
    while (guess > 0 && row < m_tops[guess - 1]) --guess;
    while (guess < m_tops.size() && row >= m_tops[guess]) ++guess;
    return guess;
  }
  template <class Visit>
  void ForEachMeeting(std::span<const GridLine> lines, std::int32_t below, Visit visit) const;

  std::vector<std::int32_t> m_tops;      // the first row of each strip, except the first strip's
  std::vector<std::size_t> m_ends;       // for each strip, where its part of m_numbers ends
  std::vector<std::uint32_t> m_numbers;  // the lines' numbers, strip by strip
};

}  // namespace Sweep
