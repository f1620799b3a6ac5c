// Reads binary data: little-endian numbers, texts with their length, single bits.
#pragma once

#include <array>
#include <string_view>

#include "core/Bytes.h"
#include "core/text/String.h"

// What lies beyond the end reads as 0, and Failed() tells of it: a format checks once, when it has read all.
class CZR_BitReaderLittleEndian {
 public:
  CZR_BitReaderLittleEndian() = default;
  explicit CZR_BitReaderLittleEndian(Bytes bytes) : m_owned(std::move(bytes)), m_data(ZR_AsText(m_owned)) {}
  explicit CZR_BitReaderLittleEndian(std::string_view bytes) : m_data(bytes) {}  // which must outlive the reader
  CZR_BitReaderLittleEndian(CZR_BitReaderLittleEndian&&) = default;
  CZR_BitReaderLittleEndian& operator=(CZR_BitReaderLittleEndian&&) = default;

  std::size_t GetLength() const { return m_data.size(); }
  std::size_t GetRemaining() const { return m_data.size() - m_position; }
  bool Failed() const { return m_failed; }  // something was read that was not there

  // False, and nothing moved, when the target is outside the data.
  bool Seek(long position);  // to the start of a byte
  bool Skip(long bytes);     // back, too
  bool SkipBits(long bits);

  // A byte of which bits have been read is left behind. Too few bytes for a number are left unread.
  std::uint8_t PeekUInt8() const;
  std::uint8_t ReadUInt8() { return Read<std::uint8_t>(); }
  std::uint16_t ReadUInt16() { return Read<std::uint16_t>(); }
  std::uint32_t ReadUInt32() { return Read<std::uint32_t>(); }
  std::int32_t ReadInt32() { return Read<std::int32_t>(); }
  float ReadFloat() { return Read<float>(); }
  double ReadDouble() { return Read<double>(); }

  Bytes ReadBytes(std::size_t count);  // fewer at the end
  // A text ends at its first zero byte, but is read whole.
  CZR_String ReadChars(std::size_t count);
  CZR_String ReadString8() { return ReadChars(ReadUInt8()); }
  CZR_String ReadString16() { return ReadChars(ReadUInt16()); }
  CZR_String ReadString32(std::size_t longest);  // the rest of a longer one stays unread

  void AlignToByte();
  // Up to 32, the highest bit of a byte first. Signed: two's complement, from two bits on.
  long ReadBits(unsigned count, bool isSigned = false);

 private:
  template <class T>
  T Read();
  std::string_view Take(std::size_t count);  // as many as there are

  Bytes m_owned{};
  std::string_view m_data{};
  std::size_t m_position = 0;
  unsigned m_bitsRead = 0;  // of the current byte; after all 8 the position has yet to move
  bool m_failed = false;
};
