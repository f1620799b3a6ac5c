// For settings that may be damaged, where rubbish must not read as 0.
#pragma once

#include <optional>
#include <string_view>

// Nothing unless all of the text is one finite number; "0x10" is 16.
std::optional<double> ZR_ReadStrictNumber(std::string_view text);
