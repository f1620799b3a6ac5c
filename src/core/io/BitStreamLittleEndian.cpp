/*
 * Collects whole bytes in m_bytes and begun ones in m_pending, filled from the highest bit down.
 * Numbers and texts go through WriteBytes, which calls FlushBits first, so they start on a whole
 * byte, while WriteBits goes on inside one. Numbers are copied as they lie in memory, hence the
 * static_assert.
 */
#include "core/io/BitStreamLittleEndian.h"

#include <algorithm>
#include <bit>

#include "core/color/Random.h"
#include "core/text/Unicode.h"

static_assert(std::endian::native == std::endian::little);

template <class T>
void CZR_BitStreamLittleEndian::Write(T value) {
  WriteBytes({reinterpret_cast<const char*>(&value), sizeof value});
}
template void CZR_BitStreamLittleEndian::Write(std::uint8_t);
template void CZR_BitStreamLittleEndian::Write(std::uint16_t);
template void CZR_BitStreamLittleEndian::Write(std::uint32_t);
template void CZR_BitStreamLittleEndian::Write(std::uint64_t);
template void CZR_BitStreamLittleEndian::Write(float);
template void CZR_BitStreamLittleEndian::Write(double);

void CZR_BitStreamLittleEndian::WriteBytes(std::string_view bytes) {
  FlushBits();
  m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
}

void CZR_BitStreamLittleEndian::WriteString8(std::string_view text) {
  const CZR_String valid = ZR_ValidUtf8(text).substr(0, 0xFF);
  // The size is taken after the cut, so it fits the one byte and matches what follows.
  WriteUInt8(std::uint8_t(valid.size()));
  WriteBytes(valid);
}

void CZR_BitStreamLittleEndian::WriteString16(std::string_view text) {
  const CZR_String valid = ZR_ValidUtf8(text).substr(0, 0xFFFF);
  WriteUInt16(std::uint16_t(valid.size()));
  WriteBytes(valid);
}

void CZR_BitStreamLittleEndian::AppendRandomFiller(std::size_t block) {
  FlushBits();
  if (block == 0) return;
  // With 10 bytes and a block of 8, 10 % 8 = 2 bytes are added, which makes 12.
  std::generate_n(std::back_inserter(m_bytes), m_bytes.size() % block, [] { return std::uint8_t(ZR_Rand()); });
}

void CZR_BitStreamLittleEndian::WriteBits(std::uint32_t value, unsigned count) {
  count = std::min(count, 32u);
  while (count > 0) {
    const unsigned part = std::min(count, 8 - m_bitCount);
    // Takes the topmost bits not yet written: from a byte's start, 0xABC with count 12 gives 0xAB,
    // then 0xC, which waits in m_pending as 0xC0.
    const unsigned bits = value >> (count - part) & ((1u << part) - 1);
    m_pending |= std::uint8_t(bits << (8 - m_bitCount - part));
    m_bitCount += part;
    count -= part;
    if (m_bitCount == 8) FlushBits();
  }
}

// The argument is a copy, so a stream can be appended to itself. Its last bits go over without
// zero filling.
void CZR_BitStreamLittleEndian::WriteBitsOf(CZR_BitStreamLittleEndian other) {
  for (const std::uint8_t byte : other.m_bytes) WriteBits(byte, 8);
  if (other.m_bitCount != 0) WriteBits(other.m_pending >> (8 - other.m_bitCount), other.m_bitCount);
}

void CZR_BitStreamLittleEndian::FlushBits() {
  if (m_bitCount == 0) return;
  m_bytes.push_back(m_pending);
  m_pending = 0;
  m_bitCount = 0;
}

// The reference is to the member itself, so later writes and Reset change what the caller sees.
const Bytes& CZR_BitStreamLittleEndian::GetByteVector() {
  FlushBits();
  return m_bytes;
}

void CZR_BitStreamLittleEndian::Reset() {
  m_bytes.clear();
  m_pending = 0;
  m_bitCount = 0;
}
