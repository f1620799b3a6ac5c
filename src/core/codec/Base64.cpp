#include "core/codec/Base64.h"

#include <array>

namespace {

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::uint8_t kSkip = 0xFF, kEnd = 0xFE;

// Signs between '+' and 'z' that are not in the alphabet count as 'A': damaged data keeps its length.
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
  const auto at = [bytes](std::size_t i) { return i < bytes.size() ? unsigned(std::uint8_t(bytes[i])) : 0u; };
  char* out = text.data();
  for (std::size_t i = 0; i < bytes.size(); i += 3, out += 4) {
    const unsigned group = at(i) << 16 | at(i + 1) << 8 | at(i + 2);
    out[0] = kAlphabet[group >> 18];
    out[1] = kAlphabet[group >> 12 & 63];
    if (i + 1 < bytes.size()) out[2] = kAlphabet[group >> 6 & 63];
    if (i + 2 < bytes.size()) out[3] = kAlphabet[group & 63];
  }
  return text;
}

Bytes ZR_Base64Decode(std::string_view text) {
  Bytes bytes(text.size() / 4 * 3 + 3);
  std::uint8_t* out = bytes.data();
  unsigned group = 0, count = 0;
  for (const char c : text) {
    const std::uint8_t value = kValues[static_cast<unsigned char>(c)];
    if (value == kEnd) break;
    if (value == kSkip) continue;
    group = group << 6 | value;
    if (++count < 4) continue;
    *out++ = std::uint8_t(group >> 16);
    *out++ = std::uint8_t(group >> 8);
    *out++ = std::uint8_t(group);
    group = count = 0;
  }
  // Two characters more are one byte, three are two.
  if (count >= 2) *out++ = std::uint8_t(group << 6 * (4 - count) >> 16);
  if (count == 3) *out++ = std::uint8_t(group >> 2);
  bytes.resize(std::size_t(out - bytes.data()));
  return bytes;
}
