// The one text type: UTF-8 bytes. Functions take std::string_view and return CZR_String.
#pragma once

#include <fmt/printf.h>

#include <string>
#include <string_view>

// Texts by number come from translators: a format that does not fit its arguments gives the format itself.
template <class... Args>
std::string ZR_FormatText(std::string_view format, const Args&... args) {
  try {
    return fmt::sprintf(format, args...);
  } catch (const fmt::format_error&) {
    return std::string(format);
  }
}

class CZR_String : public std::string {
 public:
  CZR_String(const char* text = "") : std::string(text ? text : "") {}  // null is the empty text
  CZR_String(std::string text) : std::string(std::move(text)) {}
  explicit CZR_String(std::string_view text) : std::string(text) {}
  explicit CZR_String(unsigned long id);  // the text of that number, in the user's language

  // printf's format; std::string and CZR_String serve "%s".
  template <class... Args>
  void Format(std::string_view format, const Args&... args) {
    assign(ZR_FormatText(format, static_cast<const Formatted<Args>&>(args)...));
  }

 private:
  template <class T>
  using Formatted = std::conditional_t<std::is_same_v<T, CZR_String>, std::string, T>;
};
