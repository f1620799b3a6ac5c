// The outline in a binary record, and the offsets that a record adds to its numbers.
#pragma once

#include "core/io/BitReaderLittleEndian.h"
#include "core/io/BitStreamLittleEndian.h"
#include "geometry/VyrnPathList.h"

// The offsets are computed from the caller's key, and from two random numbers at the head of the record (its fillers).
// So the same outline gives other bytes each time. Factors and shifts have no meaning, but written records rely on
// them.
class RecordOffsets {
 public:
  RecordOffsets() = default;  // all 0
  RecordOffsets(std::uint32_t filler1, std::uint32_t filler2, std::uint32_t key)
      : m_filler1(filler1), m_filler2(filler2), m_key(key) {}

  std::uint32_t OfChildCount() const { return Mix(m_filler1, m_key, 1) >> 16; }
  Point OfEm() const { return {double(m_filler1 >> 3 & 0xFFF), double(m_filler1 >> 11 & 0xFFFF)}; }
  // `path` is the number of a sub-path. They are counted down: the last one in the record is 0.
  Point OfPoints(std::uint32_t path) const {
    return {double(Mix(m_filler1, m_key, 2 * path + 3) >> 16), double(Mix(m_filler2, m_key, 2 * path + 3) >> 17)};
  }
  std::uint32_t OfKinds(std::uint32_t path, int bits) const { return Mix(m_filler2, 0, 2 * path + 1) >> (32 - bits); }

 private:
  static std::uint32_t Mix(std::uint32_t filler, std::uint32_t key, std::uint32_t odd) {
    return (filler * odd + key) * 0x9E3779B1u;
  }

  std::uint32_t m_filler1 = 0, m_filler2 = 0, m_key = 0;
};

// How wide the fields of an outline are, which each kind of record has in another width.
struct PathBlockForm {
  int count, coordinate, kind;  // bytes: the number of sub-paths, a node's x or y, and its PointKind
  int kindOffsetBits;           // how large the offset of kinds may be
};
inline constexpr PathBlockForm kCurrentBlock{2, 8, 2, 12}, kLegacyBlock{4, 8, 4, 20}, kPlainBlock{4, 4, 4, 20};

// From the count of sub-paths on. The matrix acts on the nodes' original positions.
void ZR_WritePathBlock(std::span<const CutPath> paths, const CZR_Matrix& matrix, const PathBlockForm& form,
                       const RecordOffsets& offsets, CZR_BitStreamLittleEndian& stream);
// `scale` multiplies the nodes, as the oldest records need it (LegacyRecords.cpp). False: it is short or damaged.
bool ZR_ReadPathBlock(CZR_VyrnPathList& paths, Point scale, const PathBlockForm& form, const RecordOffsets& offsets,
                      CZR_BitReaderLittleEndian& reader);
