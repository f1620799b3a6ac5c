#include "core/codec/Ascii85.h"

#include <algorithm>

namespace {

constexpr std::size_t kLongest = 0xFFFFFF;

}  // namespace

long ZR_Ascii85Encode(std::span<const std::uint8_t> data, std::span<char> text) {
  if (data.size() > kLongest) return kAscii85InputTooLong;
  if (text.size() < (data.size() + 3) / 4 * 5) return kAscii85NoRoom;
  char* out = text.data();
  for (; !data.empty(); data = data.subspan(std::min<std::size_t>(4, data.size()))) {
    std::uint32_t value = 0;
    for (std::size_t i = 0; i < 4; ++i) value = value << 8 | (i < data.size() ? data[i] : 0u);
    if (value == 0 && data.size() >= 4) {
      *out++ = 'z';
      continue;
    }
    char group[5];
    for (int i = 4; i >= 0; --i, value /= 85) group[i] = char('!' + value % 85);
    // A short last group has one character more than it has bytes.
    out = std::copy_n(group, std::min<std::size_t>(5, data.size() + 1), out);
  }
  return out - text.data();
}

long ZR_Ascii85Decode(std::string_view text, std::span<std::uint8_t> data) {
  if (text.size() > kLongest) return kAscii85InputTooLong;
  if (data.size() < (text.size() + 4) / 5 * 4) return kAscii85NoRoom;
  std::size_t done = 0;
  while (!text.empty()) {
    const bool isZero = text[0] == 'z';
    const std::size_t length = isZero ? 1 : std::min<std::size_t>(5, text.size());
    std::uint64_t value = 0;
    for (std::size_t i = 0; i < 5 && !isZero; ++i) {
      const char c = i < length ? text[i] : 'u';  // a short last group counts as filled up with the highest digit
      if (c < '!' || c > 'u') return kAscii85BadCharacter;
      value = value * 85 + std::uint64_t(c - '!');
    }
    if (value > 0xFFFFFFFF) return kAscii85TooLarge;
    const std::size_t count = isZero ? 4 : length - 1;  // five characters are four bytes, and two are one
    if (data.size() - done < count) return kAscii85NoRoom;
    for (std::size_t i = 0; i < count; ++i) data[done++] = std::uint8_t(value >> (24 - 8 * i));
    text.remove_prefix(length);
  }
  return long(done);
}
