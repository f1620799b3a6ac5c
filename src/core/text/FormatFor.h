// Formats for printf that stand in the code. The compiler checks whether they fit their arguments.
#pragma once

#include <initializer_list>
#include <string_view>
#include <type_traits>

enum class FormatKind { Whole, Real, Text };
template <class T>
inline constexpr FormatKind kFormatKind = std::is_integral_v<T>         ? FormatKind::Whole
                                          : std::is_floating_point_v<T> ? FormatKind::Real
                                                                        : FormatKind::Text;

// Whether a format of printf's takes these arguments, neither more nor less.
constexpr bool ZR_FitsFormat(std::string_view format, std::initializer_list<FormatKind> args) {
  constexpr std::string_view kModifiers = "+- #0123456789.*", kWhole = "diuxXc", kReal = "feg", kText = "s";
  const FormatKind* arg = args.begin();
  const auto takes = [&](FormatKind kind) { return arg != args.end() && *arg++ == kind; };
  for (std::size_t at = 0; at < format.size(); ++at) {
    if (format[at] != '%') continue;
    while (++at < format.size() && kModifiers.find(format[at]) != kModifiers.npos) {
      if (format[at] == '*' && !takes(FormatKind::Whole)) return false;
    }
    if (at == format.size()) return false;
    const auto isOneOf = [&](std::string_view conversions) { return conversions.find(format[at]) != conversions.npos; };
    if (format[at] == '%' && format[at - 1] == '%') continue;
    if (!(isOneOf(kWhole) && takes(FormatKind::Whole)) && !(isOneOf(kReal) && takes(FormatKind::Real)) &&
        !(isOneOf(kText) && takes(FormatKind::Text)))
      return false;
  }
  return arg == args.end();
}

template <class... Args>
class FormatFor {
 public:
  template <std::size_t kSize>
  consteval FormatFor(const char (&format)[kSize]) : m_text(format, kSize - 1) {
    if (!ZR_FitsFormat(m_text, {kFormatKind<Args>...})) throw "the format does not fit its arguments";
  }
  constexpr std::string_view GetText() const { return m_text; }

 private:
  std::string_view m_text;
};
