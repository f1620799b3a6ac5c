// A picture of ink and paper, in words of 64 pixels.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

class BitPlane {
 public:
  BitPlane() = default;
  BitPlane(long width, long height);  // all paper; a negative size counts as 0

  long GetWidth() const { return m_width; }
  long GetHeight() const { return m_height; }
  bool IsInk(long x, long y) const {  // false outside
    return x >= 0 && x < m_width && y >= 0 && y < m_height && Row(y)[x >> 6] << (x & 63) >> 63;
  }

  // Adds ink wherever isInk(x, y) is true.
  template <class IsInk>
  void AddInk(IsInk isInk) {
    for (long y = 0; y < m_height; ++y)
      for (long first = 0; first < m_width; first += 64) {
        const long count = std::min(m_width - first, 64L);
        Word bits = 0;
        for (long x = first; x < first + count; ++x) bits = bits << 1 | Word{isInk(x, y)};
        Row(y)[first >> 6] |= bits << (64 - count);
      }
  }

  void AddInkOf(const BitPlane& other);   // must have the same size
  void KeepInkOf(const BitPlane& other);  // must have the same size; removes ink that the other one does not have

  // Finds the leftmost ink of a row, from the pixel `from` on.
  std::optional<long> FindInk(long from, long y) const;
  void InvertBetween(long x1, long x2, long y);  // x1, x2: pixel edges, from 0 to the width, in either order

 private:
  using Word = std::uint64_t;  // the highest bit is the leftmost pixel
  Word* Row(long y) { return m_words.data() + y * m_wordsPerRow; }
  const Word* Row(long y) const { return m_words.data() + y * m_wordsPerRow; }

  long m_width = 0, m_height = 0, m_wordsPerRow = 0;
  std::vector<Word> m_words;
};
