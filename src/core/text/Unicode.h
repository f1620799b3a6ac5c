// UTF-8 from and to UTF-16, and its repair.
#pragma once

#include <string>
#include <string_view>

#include "core/text/String.h"

CZR_String ZR_ValidUtf8(std::string_view text);  // each invalid or incomplete sequence becomes one U+FFFD

// A text that cannot be converted gives the empty one.
std::u16string ZR_Utf8ToUtf16(std::string_view text);
CZR_String ZR_Utf16ToUtf8(std::u16string_view text);
