#include "core/text/Numbers.h"

#include <fmt/printf.h>
#include <charconv>
#include <cstdlib>
#include <limits>
#include <locale>

#include "core/text/Ascii.h"

namespace {

bool IsHexDigit(char c) { return ZR_IsDigit(c) || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); }

void SkipSpace(std::string_view& text) {
  while (!text.empty() && (text[0] == ' ' || (text[0] >= '\t' && text[0] <= '\r'))) text.remove_prefix(1);
}

// Takes a sign away, and gives true for '-'.
bool TakeSign(std::string_view& text) {
  const char sign = text.empty() ? '\0' : text[0];
  if (sign == '-' || sign == '+') text.remove_prefix(1);
  return sign == '-';
}

bool TakeHexPrefix(std::string_view& text) {
  if (text.size() < 3 || text[0] != '0' || (text[1] | 0x20) != 'x' || !IsHexDigit(text[2])) return false;
  text.remove_prefix(2);
  return true;
}

struct Whole {
  bool negative = false;
  unsigned long value = 0;  // the largest value when the number is out of range
  bool tooLarge = false;
};

// Base 0 goes by the prefix: "0x" is hexadecimal, "0" octal.
Whole ParseWhole(std::string_view text, int base) {
  SkipSpace(text);
  Whole whole{.negative = TakeSign(text)};
  if ((base == 0 || base == 16) && TakeHexPrefix(text)) base = 16;
  if (base == 0) base = text.starts_with('0') ? 8 : 10;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), whole.value, base);
  if (read.ec != std::errc::result_out_of_range) return whole;
  return {whole.negative, std::numeric_limits<unsigned long>::max(), true};
}

long ToSigned(Whole whole) {
  constexpr unsigned long limit = std::numeric_limits<long>::max();
  if (whole.negative) return whole.value > limit ? std::numeric_limits<long>::min() : -long(whole.value);
  return long(std::min(whole.value, limit));
}

unsigned long ToUnsigned(Whole whole) { return whole.negative && !whole.tooLarge ? -whole.value : whole.value; }

}  // namespace

long ZR_ParseLong(std::string_view text) { return ToSigned(ParseWhole(text, 0)); }
unsigned long ZR_ParseULong(std::string_view text) { return ToUnsigned(ParseWhole(text, 0)); }
long ZR_StringToLong(std::string_view text) { return ToSigned(ParseWhole(text, 10)); }
unsigned long ZR_StringToULong(std::string_view text) { return ToUnsigned(ParseWhole(text, 10)); }
unsigned long ZR_HexToULong(std::string_view text) { return ToUnsigned(ParseWhole(text, 16)); }

double ZR_StringToDouble(std::string_view text) {
  SkipSpace(text);
  const bool negative = TakeSign(text);
  // from_chars also takes "inf" and "nan", which are no numbers in any file.
  const bool isNumber =
      !text.empty() && (ZR_IsDigit(text[0]) || (text[0] == '.' && text.size() > 1 && ZR_IsDigit(text[1])));
  if (!isNumber) return 0;
  double value = 0;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
  // The result leaves open whether the number is too large or too small.
  if (read.ec == std::errc::result_out_of_range) {
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    value = strtod_l(std::string(text.data(), read.ptr).c_str(), nullptr, plain);
  }
  return negative ? -value : value;
}

CZR_String ZR_ExactText(double value) {
  char text[32];
  return CZR_String(std::string_view(text, std::to_chars(text, std::end(text), value).ptr));
}

CZR_String ZR_DoubleToText(double value, int width, int precision) {
  if (width == 0 && precision == 0) precision = 6;
  return fmt::sprintf("%*.*f", width, precision, value);
}

CZR_String ZR_FormatMilliseconds(unsigned long ms) {
  return fmt::sprintf("%02d:%02d.%02d", ms / 60000, ms / 1000 % 60, ms % 1000 / 10);
}
