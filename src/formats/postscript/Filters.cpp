#include "formats/postscript/Filters.h"

#include <array>
#include <cctype>

#include "core/codec/Ascii85.h"

std::optional<std::string> ZR_DecodeAscii85Text(std::string_view text) {
  constexpr std::size_t kGroups = 1024;  // decoded at a time
  text = text.substr(0, text.find("~>"));
  std::string bytes, digits;
  bytes.reserve(text.size() / 5 * 4 + 4);
  const auto flush = [&] {
    std::array<std::uint8_t, 4 * kGroups> piece;
    const long count = ZR_Ascii85Decode(digits, piece);
    if (count > 0) bytes.append(reinterpret_cast<const char*>(piece.data()), std::size_t(count));
    digits.clear();
    return count >= 0;
  };
  for (const char c : text) {
    if (c == 'z' && digits.size() % 5 != 0) return std::nullopt;
    if (c == 'z') digits += "!!!!!";
    if (c >= '!' && c <= 'u') digits += c;
    if (digits.size() == 5 * kGroups && !flush()) return std::nullopt;
  }
  return flush() ? std::optional(std::move(bytes)) : std::nullopt;
}

std::optional<std::string> ZR_DecodeHexText(std::string_view digits) {
  std::string bytes;
  bytes.reserve(digits.size() / 2 + 1);
  bool isHigh = true;
  for (const unsigned char c : digits) {
    if (c == ' ' || (c >= '\t' && c <= '\r')) continue;
    if (!std::isxdigit(c)) return std::nullopt;
    const int digit = c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10;
    if (isHigh) bytes += '\0';
    bytes.back() = char(bytes.back() | digit << (isHigh ? 4 : 0));
    isHigh = !isHigh;
  }
  return bytes;
}

std::optional<std::string> ZR_DecodeRunLength(std::string_view data, std::size_t most) {
  constexpr std::size_t kEnd = 128;
  std::string bytes;
  while (data.size() > 1 && std::uint8_t(data[0]) != kEnd) {
    const std::size_t code = std::uint8_t(data[0]);
    const std::string_view run = data.substr(1, code < kEnd ? code + 1 : 1);
    code < kEnd ? bytes.append(run) : bytes.append(257 - code, run[0]);
    if (bytes.size() > most) return std::nullopt;
    data.remove_prefix(1 + run.size());
  }
  return bytes;
}
