// The letters and digits of ASCII, the same in every locale.
#pragma once

#include "core/text/String.h"

constexpr bool ZR_IsDigit(char32_t c) { return c >= '0' && c <= '9'; }
constexpr bool ZR_IsLetter(char32_t c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }

CZR_String ZR_Lower(std::string_view text);
bool ZR_IsBeforeNoCase(std::string_view a, std::string_view b);  // for sorting
