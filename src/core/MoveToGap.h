// Moves an item of a list to another place, as by dragging a row.
#pragma once

#include <algorithm>
#include <vector>

// Gap 0 is before the first item, and one beyond the end counts as the last. False: there is no such item.
template <class T>
bool ZR_MoveToGap(std::vector<T>& list, std::size_t from, std::size_t gap) {
  if (from >= list.size()) return false;
  const auto row = list.begin() + std::ptrdiff_t(from), to = list.begin() + std::ptrdiff_t(std::min(gap, list.size()));
  if (to > row) std::rotate(row, row + 1, to);
  if (to < row) std::rotate(to, row, row + 1);
  return true;
}
