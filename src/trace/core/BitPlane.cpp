#include "trace/core/BitPlane.h"

#include <bit>
#include <functional>

BitPlane::BitPlane(long width, long height)
    : m_width(std::max(width, 0L)),
      m_height(std::max(height, 0L)),
      m_wordsPerRow((m_width + 63) / 64),
      m_words(m_wordsPerRow * m_height) {}

void BitPlane::AddInkOf(const BitPlane& other) {
  std::ranges::transform(m_words, other.m_words, m_words.begin(), std::bit_or());
}

void BitPlane::KeepInkOf(const BitPlane& other) {
  std::ranges::transform(m_words, other.m_words, m_words.begin(), std::bit_and());
}

std::optional<long> BitPlane::FindInk(long from, long y) const {
  const Word* row = Row(y);
  for (long word = from / 64; word < m_wordsPerRow; ++word)
    if (row[word]) return word * 64 + std::countl_zero(row[word]);
  return std::nullopt;
}

void BitPlane::InvertBetween(long x1, long x2, long y) {
  Word* row = Row(y);
  const long end = std::max(x1, x2) / 64;
  for (long word = std::min(x1, x2) / 64; word < end; ++word) row[word] = ~row[word];
  for (const long x : {x1, x2})
    if (x % 64) row[x / 64] ^= ~Word{0} << (64 - x % 64);
}
