// The patterns of ordered dithering: for each cell, the lowest level at which it is white.
#include "raster/filters/DitherTables.h"

#include <algorithm>
#include <span>

namespace {

// clang-format off
constexpr std::uint8_t kDot2[] = {
   1,  4,
   2,  3,
};
constexpr std::uint8_t kDot3[] = {
   7,  4,  6,
   5,  1,  3,
   8,  2,  9,
};
// The numbers grow outward from the middle, where 1 to 4 fill a square of 2 by 2, so the white
// cells form one dot that swells with the level.
constexpr std::uint8_t kDot4[] = {
  13,  5,  9, 16,
  10,  1,  4,  8,
   6,  2,  3, 12,
  14, 11,  7, 15,
};
constexpr std::uint8_t kDot5[] = {
  24, 19, 11, 15, 23,
  16,  8,  4,  7, 18,
  12,  5,  1,  3, 10,
  20,  9,  2,  6, 14,
  25, 17, 13, 21, 22,
};
constexpr std::uint8_t kDot6[] = {
  34, 29, 25, 21, 17, 33,
  18, 14,  9,  5, 13, 32,
  22,  6,  1,  4, 12, 28,
  26, 10,  2,  3,  8, 24,
  30, 15,  7, 11, 16, 20,
  35, 19, 23, 27, 31, 36,
};
constexpr std::uint8_t kDot7[] = {
  46, 38, 30, 26, 34, 42, 49,
  43, 23, 14, 10, 18, 22, 41,
  35, 19,  7,  2,  6, 17, 33,
  27, 11,  3,  1,  5, 13, 29,
  31, 15,  8,  4,  9, 21, 37,
  39, 24, 20, 12, 16, 25, 45,
  47, 44, 36, 28, 32, 40, 48,
};
constexpr std::uint8_t kDot8[] = {
  61, 53, 45, 37, 41, 49, 57, 64,
  58, 34, 25, 17, 21, 29, 33, 56,
  50, 30, 13,  9,  5, 16, 28, 48,
  42, 22,  6,  1,  4, 12, 20, 40,
  38, 18, 10,  2,  3,  8, 24, 44,
  46, 26, 14,  7, 11, 15, 32, 52,
  54, 35, 31, 23, 19, 27, 36, 60,
  62, 59, 51, 43, 39, 47, 55, 63,
};
constexpr std::uint8_t kBayer2[] = {
   1,  3,
   4,  2,
};
constexpr std::uint8_t kBayer3[] = {
   1,  8,  4,
   6,  5,  7,
   3,  9,  2,
};
constexpr std::uint8_t kBayer4[] = {
   1, 13,  4, 16,
   9,  5, 12,  8,
   3, 15,  2, 14,
  11,  7, 10,  6,
};
// The first four rows and columns repeat kBayer4; 17 to 25 fill the added row and column.
constexpr std::uint8_t kBayer5[] = {
   1, 13,  4, 16, 21,
   9,  5, 12,  8, 23,
   3, 15,  2, 14, 19,
  11,  7, 10,  6, 25,
  20, 22, 18, 24, 17,
};
constexpr std::uint8_t kBayer6[] = {
   1, 16,  7, 19,  5, 24,
  12,  8, 15, 11, 30, 28,
   6, 18,  2, 17, 26, 33,
  14, 10, 13,  9, 32, 21,
   4, 29, 25, 34,  3, 36,
  23, 27, 31, 20, 35, 19,
};
// 1 to 16 take every second cell of every second row, so the first white cells stand apart.
constexpr std::uint8_t kBayer7[] = {
   1, 33,  6, 41, 10, 39, 16,
  26, 17, 30, 21, 42, 25, 45,
   5, 40,  2, 34,  9, 38, 15,
  29, 20, 27, 18, 43, 24, 47,
   8, 37,  7, 36,  3, 35, 14,
  32, 23, 31, 22, 28, 19, 49,
  13, 44, 12, 46, 11, 48,  4,
};
constexpr std::uint8_t kBayer8[] = {
   1, 31,  4, 34, 53, 45, 62, 49,
  21,  5, 24,  8, 55, 54, 57, 64,
   3, 33,  2, 32, 11, 48, 37, 47,
  23,  7, 22,  6, 27, 14, 62, 60,
  50, 56, 10, 36,  9, 35, 17, 40,
  41, 63, 26, 13, 25, 12, 30, 20,
  52, 44, 51, 58, 16, 39, 15, 38,
  43, 59, 42, 61, 29, 19, 28, 18,
};
// The lower half repeats the upper one, moved by half the width: row 0 starts with 8, 4 and row 2
// ends with them. So each number occurs twice, and the highest is half the number of cells. The
// larger diagonal tables keep this rule, and ZR_GetDitherTable relies on it when it counts the
// levels.
constexpr std::uint8_t kDiagonal4[] = {
   8,  4,  1,  7,
   3,  6,  5,  2,
   1,  7,  8,  4,
   5,  2,  3,  6,
};
constexpr std::uint8_t kDiagonal6[] = {
  18, 14,  6,  1, 11, 17,
  13,  5,  9,  8,  2, 12,
   4, 10, 16, 15,  7,  3,
   1, 11, 17, 18, 14,  6,
   8,  2, 12, 13,  5,  9,
  15,  7,  3,  4, 10, 16,
};
// 1 to 4 form a slanted line that goes on in the lower half and in the next tile; 5 to 8 form one
// that crosses it.
constexpr std::uint8_t kDiagonal8[] = {
  32, 28, 20,  8,  1, 15, 25, 31,
  27, 19,  7, 12, 11,  2, 16, 26,
  18,  6, 13, 23, 22, 10,  3, 17,
   5, 14, 24, 30, 29, 21,  9,  4,
   1, 15, 25, 31, 32, 28, 20,  8,
  11,  2, 16, 26, 27, 19,  7, 12,
  22, 10,  3, 17, 18,  6, 13, 23,
  29, 21,  9,  4,  5, 14, 24, 30,
};
constexpr std::uint8_t kDiagonal10[] = {
  50, 46, 38, 26, 10,  1, 19, 33, 43, 49,
  45, 37, 25,  9, 15, 14,  2, 20, 34, 44,
  36, 24,  8, 16, 30, 29, 13,  3, 21, 35,
  23,  7, 17, 31, 41, 40, 28, 12,  4, 22,
   6, 18, 32, 42, 48, 47, 39, 27, 11,  5,
   1, 19, 33, 43, 49, 50, 46, 38, 26, 10,
  14,  2, 20, 34, 44, 45, 37, 25,  9, 15,
  29, 13,  3, 21, 35, 36, 24,  8, 16, 30,
  40, 28, 12,  4, 22, 23,  7, 17, 31, 41,
  47, 39, 27, 11,  5,  6, 18, 32, 42, 48,
};
// clang-format on

using Table = std::span<const std::uint8_t>;
// Looked up by size minus 2, so the sizes must follow one another without a gap.
constexpr Table kDots[] = {kDot2, kDot3, kDot4, kDot5, kDot6, kDot7, kDot8};
constexpr Table kBayers[] = {kBayer2, kBayer3, kBayer4, kBayer5, kBayer6, kBayer7, kBayer8};
// Looked up by size / 2 - 2: sizes 4, 6, 8 and 10 give 0 to 3.
constexpr Table kDiagonals[] = {kDiagonal4, kDiagonal6, kDiagonal8, kDiagonal10};

// Diagonal by diagonal from the top left, each from its left end.
Bytes MakeCorner(long size) {
  Bytes order(static_cast<std::size_t>(size * size));
  // The size is at most 8 here, so the level ends at 64 or below and fits a byte.
  std::uint8_t level = 0;
  // The sum is column plus row, which is the same along one diagonal; the limits of x keep both
  // inside the square. Size 3 gives the rows 1 3 6, 2 5 8 and 4 7 9.
  for (long sum = 0; sum < 2 * size - 1; ++sum)
    for (long x = std::max(0L, sum - size + 1); x <= std::min(sum, size - 1); ++x)
      order[(sum - x) * size + x] = ++level;
  return order;
}

}  // namespace

DitherTable ZR_GetDitherTable(DitherPattern pattern, long size) {
  const auto copy = [](Table table) { return Bytes(table.begin(), table.end()); };
  if (pattern == DitherPattern::Diagonal) {
    // An odd size goes down to the next even one: 7 gives 6. That table has 18 different numbers,
    // and the black level makes it 19 levels.
    size = std::clamp(size, 4L, 10L) / 2 * 2;
    return {size, size * size / 2 + 1, copy(kDiagonals[size / 2 - 2])};
  }
  // The clamp must come first, since both the lookup and the byte levels of MakeCorner need 2 to
  // 8. Size 4 has 17 levels: black, and one for each cell.
  size = std::clamp(size, 2L, 8L);
  if (pattern == DitherPattern::Corner) return {size, size * size + 1, MakeCorner(size)};
  return {size, size * size + 1, copy((pattern == DitherPattern::Dot ? kDots : kBayers)[size - 2])};
}
