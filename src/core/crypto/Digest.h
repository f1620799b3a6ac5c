// SHA-256.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "core/text/String.h"

std::array<std::uint8_t, 32> ZR_Sha256Digest(std::string_view bytes);
CZR_String ZR_Sha256Hex(std::string_view bytes);  // in upper case
