// The one text type: UTF-8 bytes. Functions take std::string_view and return CZR_String.
#pragma once

#include <algorithm>
#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "core/text/FormatFor.h"

// What a format takes: numbers and texts.
class FormatArgument {
 public:
  template <std::integral T>
  FormatArgument(T value) : m_value(Whole<T>(value)) {}
  FormatArgument(double value) : m_value(value) {}
  FormatArgument(std::string_view text) : m_value(text) {}
  FormatArgument(const std::string& text) : m_value(std::string_view(text)) {}
  FormatArgument(const char* text) : m_value(std::string_view(text ? text : "")) {}

  const auto& GetValue() const { return m_value; }

 private:
  template <class T>
  using Whole = std::conditional_t<sizeof(T) <= sizeof(int), std::conditional_t<std::is_signed_v<T>, int, unsigned>,
                                   std::conditional_t<std::is_signed_v<T>, long long, unsigned long long>>;
  std::variant<int, unsigned, long long, unsigned long long, double, std::string_view> m_value;
};

// Formats a text. If the format does not fit the arguments, it is given as it is.
std::string ZR_FormatArguments(std::string_view format, std::initializer_list<FormatArgument> args);

// With printf's formats.
template <class... Args>
std::string ZR_FormatText(FormatFor<std::type_identity_t<Args>...> format, const Args&... args) {
  return ZR_FormatArguments(format.GetText(), {args...});
}

// The number of a text in res/. Code names it beside its users: namespace Text { constexpr TextId kSaving{10520}; }
enum class TextId : unsigned long {};

// Upper and lower case, and white space, are those of ASCII in every locale.
class CZR_String : public std::string {
 public:
  CZR_String(const char* text = "") : std::string(text ? text : "") {}  // null is the empty text
  CZR_String(std::string text) : std::string(std::move(text)) {}
  explicit CZR_String(std::string_view text) : std::string(text) {}
  explicit CZR_String(TextId id);  // the text of that number, in the user's language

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

// Formats a text of res/. Translators write those, so that the arguments can only be checked now.
template <std::same_as<CZR_String> Text, class... Args>
std::string ZR_FormatText(const Text& format, const Args&... args) {
  return ZR_FormatArguments(format, {args...});
}

template <>
struct std::hash<CZR_String> : std::hash<std::string> {};

std::string_view ZR_Trim(std::string_view text);  // without white space around it
bool ZR_IsEqualNoCase(std::string_view a, std::string_view b);
bool ZR_IsTrue(std::string_view text);    // "true", in any case
bool ZR_IsDigits(std::string_view text);  // true for the empty text
