// Finds the longest increasing subsequence: of a list that was put into another order, what has kept its order.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

// The numbers are the elements' places in the old order; negative: it was not there. Marks those that have kept theirs.
std::vector<bool> ZR_FindRising(std::span<const std::ptrdiff_t> numbers);
