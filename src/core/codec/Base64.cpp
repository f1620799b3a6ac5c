#include "core/codec/Base64.h"

#include <array>

namespace {

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::uint8_t kSkip = 0xFF, kEnd = 0xFE;

// Characters between '+' and 'z' that are not in the alphabet count as 'A', so that damaged data keeps its length.
constexpr std::array<std::uint8_t, 256> kValues = [] {
  std::array<std::uint8_t, 256> values{};
  for (unsigned c = 0; c < 256; ++c) values[c] = c < '+' || c > 'z' ? kSkip : 0;
  for (std::uint8_t i = 0; i < 64; ++i) values[static_cast<unsigned char>(kAlphabet[i])] = i;
  values['='] = kEnd;
  return values;
}();

}  // namespace

CZR_String ZR_Base64Encode(std::string_view bytes) {
  CZR_String text;
  text.resize((bytes.size() + 2) / 3 * 4, '=');
  char* out = text.data();
  const auto write = [&out](unsigned group, int characters) {
    for (int shift = 18; characters > 0; shift -= 6, --characters) *out++ = kAlphabet[group >> shift & 63];
  };
  const auto at = [bytes](std::size_t i) { return unsigned(std::uint8_t(bytes[i])); };
  std::size_t i = 0;
  for (; i + 3 <= bytes.size(); i += 3) write(at(i) << 16 | at(i + 1) << 8 | at(i + 2), 4);
  if (i + 2 == bytes.size()) write(at(i) << 16 | at(i + 1) << 8, 3);
  if (i + 1 == bytes.size()) write(at(i) << 16, 2);
  return text;
}

Bytes ZR_Base64Decode(std::string_view text) {
  Bytes bytes(text.size() / 4 * 3 + 3);
  std::uint8_t* out = bytes.data();
  const auto value = [text](std::size_t i) { return unsigned(kValues[static_cast<unsigned char>(text[i])]); };
  const auto write = [&out](unsigned group) {
    for (int shift = 16; shift >= 0; shift -= 8) *out++ = std::uint8_t(group >> shift);
  };
  unsigned group = 0, count = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // A quick way for groups of four without a blank in them: kSkip and kEnd are above 63.
    for (; count == 0 && i + 4 <= text.size(); i += 4) {
      const unsigned a = value(i), b = value(i + 1), c = value(i + 2), d = value(i + 3);
      if ((a | b | c | d) > 63) break;
      write(a << 18 | b << 12 | c << 6 | d);
    }
    if (i == text.size() || value(i) == kEnd) break;
    if (value(i) == kSkip) continue;
    group = group << 6 | value(i);
    if (++count < 4) continue;
    write(group);
    group = count = 0;
  }
  // At the end, two characters are one byte, and three are two. Their last bits fill up, and say nothing.
  if (count == 2) *out++ = std::uint8_t(group >> 4);
  if (count == 3) {
    *out++ = std::uint8_t(group >> 10);
    *out++ = std::uint8_t(group >> 2);
  }
  bytes.resize(std::size_t(out - bytes.data()));
  return bytes;
}
