// The one text type: UTF-8 bytes. Functions take std::string_view and return CZR_String.
#pragma once

#include <fmt/printf.h>

#include <string>
#include <string_view>
#include <vector>

// Every std::string, and what is derived from it, serves "%s".
template <class T>
const auto& ZR_AsArgument(const T& value) {
  if constexpr (std::is_base_of_v<std::string, T>) {
    return static_cast<const std::string&>(value);
  } else {
    return value;
  }
}

// printf's format. Texts by number come from translators: one that does not fit its arguments gives itself.
template <class... Args>
std::string ZR_FormatText(std::string_view format, const Args&... args) {
  try {
    return fmt::sprintf(std::string(format), ZR_AsArgument(args)...);  // fmt looks at the byte after a last "%"
  } catch (const std::exception&) {
    return std::string(format);
  }
}

// Upper and lower case, and white space, are those of ASCII in every locale.
class CZR_String : public std::string {
 public:
  CZR_String(const char* text = "") : std::string(text ? text : "") {}  // null is the empty text
  CZR_String(std::string text) : std::string(std::move(text)) {}
  explicit CZR_String(std::string_view text) : std::string(text) {}
  explicit CZR_String(unsigned long id);  // the text of that number, in the user's language

  template <class... Args>
  void Format(std::string_view format, const Args&... args) {
    assign(ZR_FormatText(format, args...));
  }

  bool Contains(std::string_view text) const { return find(text) != npos; }
  // What follows the last separator that has something after it; false, and `after` unchanged, when there is none.
  bool GetAfterLast(std::string_view separator, CZR_String& after) const;
  std::vector<CZR_String> Split(std::string_view delimiters) const;  // each byte delimits; no empty parts

  void MakeLower();
  void MakeUpper();
  void Trim();
  void DeleteLeft(std::size_t count) { erase(0, count); }
  void DeleteRight(std::size_t count) { resize(size() - std::min(count, size())); }
  bool RemoveSuffix(std::string_view suffix);  // false for a text that is nothing but the suffix
  void ReplaceAll(std::string_view find, std::string_view replacement);
  void ReplaceUnprintable(char replacement);  // all but '!' to '}'
};

template <>
struct std::hash<CZR_String> : std::hash<std::string> {};

std::string_view ZR_Trim(std::string_view text);  // without white space around it
bool ZR_IsEqualNoCase(std::string_view a, std::string_view b);
bool ZR_IsTrue(std::string_view text);    // "true", in any case
bool ZR_IsDigits(std::string_view text);  // true for the empty text
