/*
 * Reads numbers, texts and bit fields through one cursor, m_position plus m_bitsRead. Reads of
 * whole bytes call AlignToByte first, while ReadBits goes on within a byte. Read, Take and
 * ReadBits set m_failed when they run past the end, and no method here clears it, not even Seek.
 * The position never passes the size, which substr in Take relies on.
 */
#include "core/io/BitReaderLittleEndian.h"

#include <algorithm>
#include <bit>
#include <cstring>

static_assert(std::endian::native == std::endian::little);

bool CZR_BitReaderLittleEndian::Seek(long position) {
  if (position < 0 || std::size_t(position) > m_data.size()) return false;
  m_position = std::size_t(position);
  m_bitsRead = 0;
  return true;
}

bool CZR_BitReaderLittleEndian::Skip(long bytes) {
  if (bytes < -long(m_position) || bytes > long(GetRemaining())) return false;
  m_position += std::size_t(bytes);
  return true;
}

bool CZR_BitReaderLittleEndian::SkipBits(long bits) {
  // Counted in bits from the start, a byte with all 8 bits read needs no case of its own. Byte 2
  // with 3 bits read is 19, and 7 more give 26: byte 3, bit 2.
  const long before = long(m_position) * 8 + m_bitsRead, all = long(m_data.size()) * 8;
  if (bits < -before || bits > all - before) return false;
  m_position = std::size_t(before + bits) / 8;
  m_bitsRead = unsigned(before + bits) % 8;
  return true;
}

void CZR_BitReaderLittleEndian::AlignToByte() {
  // Skip can reach the end with bits still counted as read, so the step is capped at the size.
  if (m_bitsRead != 0) m_position = std::min(m_position + 1, m_data.size());
  m_bitsRead = 0;
}

std::string_view CZR_BitReaderLittleEndian::Take(std::size_t count) {
  AlignToByte();
  const std::string_view bytes = m_data.substr(m_position, count);
  if (bytes.size() < count) m_failed = true;
  m_position += bytes.size();
  return bytes;
}

template <class T>
T CZR_BitReaderLittleEndian::Read() {
  AlignToByte();
  T value{};
  if (GetRemaining() < sizeof value) {
    m_failed = true;
    return value;
  }
  std::memcpy(&value, m_data.data() + m_position, sizeof value);
  m_position += sizeof value;
  return value;
}
template std::uint8_t CZR_BitReaderLittleEndian::Read();
template std::uint16_t CZR_BitReaderLittleEndian::Read();
template std::uint32_t CZR_BitReaderLittleEndian::Read();
template std::int32_t CZR_BitReaderLittleEndian::Read();
template float CZR_BitReaderLittleEndian::Read();
template double CZR_BitReaderLittleEndian::Read();

std::uint8_t CZR_BitReaderLittleEndian::PeekUInt8() const {
  // Looks where AlignToByte would go, but moves nothing; at the end the 0 does not count as a
  // failure.
  const std::size_t position = m_position + (m_bitsRead != 0 ? 1 : 0);
  return position < m_data.size() ? std::uint8_t(m_data[position]) : 0;
}

Bytes CZR_BitReaderLittleEndian::ReadBytes(std::size_t count) { return ZR_AsBytes(Take(count)); }

CZR_String CZR_BitReaderLittleEndian::ReadChars(std::size_t count) {
  const std::string_view text = Take(count);
  return CZR_String(text.substr(0, text.find('\0')));
}

CZR_String CZR_BitReaderLittleEndian::ReadString32(std::size_t longest) {
  return ReadChars(std::min<std::size_t>(ReadUInt32(), longest));
}

long CZR_BitReaderLittleEndian::ReadBits(unsigned count, bool isSigned) {
  count = std::min(count, 32u);
  std::uint64_t value = 0;
  for (unsigned left = count; left > 0;) {
    if (m_bitsRead == 8) AlignToByte();
    if (m_position == m_data.size()) {
      m_failed = true;
      value <<= left;
      break;
    }
    const unsigned part = std::min(left, 8 - m_bitsRead);
    // 12 bits from 0xAB 0xCD: the first turn takes all of 0xAB, the second 0xCD >> 4 = 0xC, so the
    // value becomes 0xABC.
    const unsigned rest = std::uint8_t(m_data[m_position]) & 0xFFu >> m_bitsRead;
    value = value << part | rest >> (8 - m_bitsRead - part);
    m_bitsRead += part;
    left -= part;
  }
  // Signed, the four bits 1101 are 13; 13 >> 3 is not 0, so the result is 13 - 16 = -3.
  const bool isNegative = isSigned && count > 1 && value >> (count - 1) != 0;
  return long(value) - (isNegative ? 1L << count : 0);
}
