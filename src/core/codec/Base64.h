// Bytes as text: Base64 with the standard alphabet and '='.
#pragma once

#include <string_view>

#include "core/Bytes.h"
#include "core/text/String.h"

CZR_String ZR_Base64Encode(std::string_view bytes);  // without line breaks
// Takes any text: it ends at '=', and blanks, line breaks and whatever else cannot be part of it are skipped.
Bytes ZR_Base64Decode(std::string_view text);
