// The ways in which PostScript and PDF files encode bytes.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// Up to its end mark; what is no digit of it is passed over. None: it is damaged.
std::optional<std::string> ZR_DecodeAscii85Text(std::string_view text);
std::optional<std::string> ZR_DecodeHexText(std::string_view digits);  // none: more than digits and white space
// None: more than `most` bytes. A run that is cut off gives what is there.
std::optional<std::string> ZR_DecodeRunLength(std::string_view data, std::size_t most);
