#include "core/text/StrictNumber.h"

#include <charconv>
#include <cmath>

#include "core/text/String.h"

std::optional<double> ZR_ReadStrictNumber(std::string_view text) {
  text = ZR_Trim(text);
  const bool isHex = text.starts_with("0x") || text.starts_with("0X");
  if (isHex) text.remove_prefix(2);
  double value = 0;
  const char* const last = text.data() + text.size();
  const auto [end, error] =
      std::from_chars(text.data(), last, value, isHex ? std::chars_format::hex : std::chars_format::general);
  return error == std::errc() && end == last && std::isfinite(value) ? std::optional(value) : std::nullopt;
}
