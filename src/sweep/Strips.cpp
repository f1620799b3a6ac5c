#include "sweep/Strips.h"

#include <algorithm>

namespace Sweep {

static constexpr std::size_t kLines = 1 << 13;  // in a strip

// Gives the first rows of strips with equally many lines, judged by one line in 64.
static std::vector<std::int32_t> ChooseTops(std::span<const GridLine> lines) {
  constexpr std::size_t kOneOf = 64;
  const std::size_t strips = lines.size() / kLines;
  std::vector<std::int32_t> rows, tops;
  if (strips < 2) return tops;
  for (std::size_t i = 0; i < lines.size(); i += kOneOf) rows.push_back(lines[i].from.y);
  std::ranges::sort(rows);
  for (std::size_t i = 1; i < strips; ++i) tops.push_back(rows[i * rows.size() / strips]);
  tops.erase(std::unique(tops.begin(), tops.end()), tops.end());
  return tops;
}

// Calls visit(strip, line) for each strip that a line belongs to.
template <class Visit>
void Strips::ForEachMeeting(std::span<const GridLine> lines, std::int32_t below, Visit visit) const {
  std::size_t strip = 0;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto [top, bottom] = std::minmax(lines[i].from.y, lines[i].to.y);
    strip = StripOf(top, strip);
    for (const std::size_t last = StripOf(bottom + below, strip); strip < last; ++strip) visit(strip, i);
    visit(strip, i);
  }
}

Strips::Strips(std::span<const GridLine> lines, std::int32_t below) : m_tops(ChooseTops(lines)) {
  // Long lines belong to several strips, which all have to look at them: if there are many, two strips become one.
  for (std::size_t meetings = 0;; meetings = 0) {
    m_ends.assign(GetCount(), 0);
    ForEachMeeting(lines, below, [&](std::size_t strip, std::size_t) { ++m_ends[strip], ++meetings; });
    if (GetCount() == 1 || meetings < lines.size() * 3 / 2) break;
    for (std::size_t i = 0; i < m_tops.size() / 2; ++i) m_tops[i] = m_tops[2 * i + 1];
    m_tops.resize(m_tops.size() / 2);
  }
  std::size_t all = 0;
  // Each strip's end is its start until its numbers are filled in.
  for (std::size_t& end : m_ends) end = std::exchange(all, all + end);
  m_numbers.resize(all);
  ForEachMeeting(lines, below,
                 [&](std::size_t strip, std::size_t i) { m_numbers[m_ends[strip]++] = std::uint32_t(i); });
}

std::span<const std::uint32_t> Strips::GetNumbers(std::size_t strip) const {
  const std::size_t first = strip == 0 ? 0 : m_ends[strip - 1];
  return std::span(m_numbers).subspan(first, m_ends[strip] - first);
}

std::vector<GridLine> Strips::GetLines(std::size_t strip, std::span<const GridLine> all) const {
  std::vector<GridLine> lines;
  lines.reserve(GetNumbers(strip).size());
  for (const std::uint32_t number : GetNumbers(strip)) lines.push_back(all[number]);
  return lines;
}

}  // namespace Sweep
