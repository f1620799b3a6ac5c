// Formats for printf that stand in the code. The compiler checks whether they fit their arguments.
#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>
#include <type_traits>

enum class FormatKind { Whole, Real, Text };
template <class T>
inline constexpr FormatKind kFormatKind = std::is_integral_v<T>         ? FormatKind::Whole
                                          : std::is_floating_point_v<T> ? FormatKind::Real
                                                                        : FormatKind::Text;

// What a conversion takes, by its last letter. None: there is no such conversion.
constexpr std::optional<FormatKind> ZR_GetFormatKind(char letter) {
  constexpr std::string_view kWhole = "diuxXc", kReal = "feg";
  if (kWhole.find(letter) != kWhole.npos) return FormatKind::Whole;
  if (kReal.find(letter) != kReal.npos) return FormatKind::Real;
  return letter == 's' ? std::optional(FormatKind::Text) : std::nullopt;
}

// Whether a format of printf's takes these arguments, neither more nor less.
constexpr bool ZR_FitsFormat(std::string_view format, std::initializer_list<FormatKind> args) {
  constexpr std::string_view kModifiers = "+- #0123456789.*";
  const FormatKind* arg = args.begin();
  const auto takes = [&](std::optional<FormatKind> kind) { return kind && arg != args.end() && *arg++ == *kind; };
  for (std::size_t start = format.find('%'); start != format.npos; start = format.find('%', start)) {
    const std::size_t end = format.find_first_not_of(kModifiers, ++start);
    if (end == format.npos) return false;
    for (const char modifier : format.substr(start, end - start)) {
      if (modifier == '*' && !takes(FormatKind::Whole)) return false;
    }
    const bool isPercentSign = end == start && format[end] == '%';
    if (!isPercentSign && !takes(ZR_GetFormatKind(format[end]))) return false;
    start = end + 1;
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
