// Finds the longest increasing subsequence: of a list that was put into another order, what has kept its order.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

// Marks its elements. Negative numbers are left out.
std::vector<bool> ZR_FindRising(std::span<const std::ptrdiff_t> numbers);
