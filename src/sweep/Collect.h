// Runs a search on all cores, and gives what was found in one list, in order.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "core/threads/Parallel.h"

namespace Sweep {

// Calls find(part) for all parts, and joins the results.
template <class Found, class Find>
std::vector<Found> Collect(std::size_t count, Find find) {
  std::vector<std::vector<Found>> parts(count);
  ZR_RunInParallel(count, [&](std::size_t part) { parts[part] = find(part); });
  if (count == 1) return std::move(parts[0]);
  std::size_t size = 0;
  for (const std::vector<Found>& part : parts) size += part.size();
  std::vector<Found> all;
  all.reserve(size);
  for (std::vector<Found>& part : parts) {
    all.insert(all.end(), part.begin(), part.end());
    part = {};
  }
  return all;
}

// Calls find(i, found, memory) for each line: `found` takes the results, `memory` can be used again by the next call.
template <class Found, class Memory = std::vector<std::uint32_t>, class Find>
std::vector<Found> CollectFrom(std::size_t lines, Find find) {
  constexpr std::size_t kAtOnce = 1 << 14;
  return Collect<Found>((lines + kAtOnce - 1) / kAtOnce, [&](std::size_t part) {
    std::vector<Found> found;
    Memory memory;
    for (std::size_t i = part * kAtOnce; i < std::min(lines, (part + 1) * kAtOnce); ++i) find(i, found, memory);
    return found;
  });
}

}  // namespace Sweep
