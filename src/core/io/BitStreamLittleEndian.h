// Writes binary data, as CZR_BitReaderLittleEndian reads it.
#pragma once

#include <cstdint>
#include <string_view>

#include "core/Bytes.h"

class CZR_BitStreamLittleEndian {
 public:
  // Signed numbers, too. All but bits begin a new byte.
  void WriteUInt8(std::uint8_t value) { Write(value); }
  void WriteUInt16(std::uint16_t value) { Write(value); }
  void WriteUInt32(std::uint32_t value) { Write(value); }
  void WriteFloat(float value) { Write(value); }
  void WriteDouble(double value) { Write(value); }
  void WriteBytes(std::string_view bytes);
  void WriteString8(std::string_view text);   // made valid UTF-8, and cut to 255 bytes
  void WriteString16(std::string_view text);  // to 65535
  // Adds as many random bytes as the size lies above a multiple of `block`. That does not fill the block up, but files
  // have always had this number.
  void AppendRandomFiller(std::size_t block);

  void WriteBits(std::uint32_t value, unsigned count);  // the lowest of the value; the highest bit of a byte first
  void WriteBitsOf(CZR_BitStreamLittleEndian other);
  void FlushBits();  // fills the byte with zero bits

  std::size_t GetSize() const { return m_bytes.size() + (m_bitCount != 0 ? 1 : 0); }
  std::size_t GetBitLength() const { return m_bytes.size() * 8 + m_bitCount; }
  const Bytes& GetByteVector();  // with FlushBits
  void Reset();

 private:
  template <class T>
  void Write(T value);

  Bytes m_bytes{};
  std::uint8_t m_pending = 0;  // its first bits are written
  unsigned m_bitCount = 0;     // 0 to 7
};
