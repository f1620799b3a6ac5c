#include "document/FindRising.h"

#include <algorithm>
#include <functional>

std::vector<bool> ZR_FindRising(std::span<const std::ptrdiff_t> numbers) {
  const bool isRising = std::ranges::adjacent_find(numbers, std::greater_equal()) == numbers.end();
  if (isRising && (numbers.empty() || numbers.front() >= 0)) return std::vector<bool>(numbers.size(), true);
  // Patience sorting: for each length, where the subsequence with the smallest last number ends, and before each
  // element the one that precedes it in its subsequence; -1: none.
  std::vector<std::size_t> ends;
  std::vector<std::ptrdiff_t> before(numbers.size(), -1);
  for (std::size_t i = 0; i < numbers.size(); ++i) {
    if (numbers[i] < 0) continue;
    const auto place = std::ranges::lower_bound(ends, numbers[i], {}, [&](std::size_t end) { return numbers[end]; });
    if (place != ends.begin()) before[i] = static_cast<std::ptrdiff_t>(*std::prev(place));
    if (place == ends.end())
      ends.push_back(i);
    else
      *place = i;
  }
  std::vector<bool> rising(numbers.size());
  std::ptrdiff_t i = ends.empty() ? -1 : static_cast<std::ptrdiff_t>(ends.back());
  for (; i >= 0; i = before[static_cast<std::size_t>(i)]) rising[static_cast<std::size_t>(i)] = true;
  return rising;
}
