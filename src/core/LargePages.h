// The system's large pages of 2 MB.
#pragma once

#include <cstddef>

constexpr std::size_t kLargePage = std::size_t{2} << 20;

// Asks for them where a new block covers whole ones. Its first use is up to ten times as fast: for a large picture,
// that took longer than to decode it.
void ZR_UseLargePages(void* block, std::size_t bytes);
