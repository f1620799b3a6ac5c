#include "core/text/Unicode.h"

#include <utf8.h>

#include <iterator>

CZR_String ZR_ValidUtf8(std::string_view text) {
  if (utf8::is_valid(text.begin(), text.end())) return CZR_String(text);
  std::string repaired;
  utf8::replace_invalid(text.begin(), text.end(), std::back_inserter(repaired));
  return repaired;
}

std::u16string ZR_Utf8ToUtf16(std::string_view text) {
  std::u16string units;
  if (utf8::is_valid(text.begin(), text.end())) {
    utf8::unchecked::utf8to16(text.begin(), text.end(), std::back_inserter(units));
  }
  return units;
}

CZR_String ZR_Utf16ToUtf8(std::u16string_view text) try {
  std::string bytes;
  utf8::utf16to8(text.begin(), text.end(), std::back_inserter(bytes));
  return bytes;
} catch (const utf8::exception&) {
  return {};
}
