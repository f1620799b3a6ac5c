// Bytes as text, for pictures in PostScript: five characters for four bytes, "z" for four zero bytes.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// These are given in place of a length. What was written before stays.
inline constexpr long kAscii85TooLarge = -252;      // a group stands for more than 32 bits
inline constexpr long kAscii85BadCharacter = -253;  // blanks, too
inline constexpr long kAscii85InputTooLong = -254;  // what is given has more than 0xFFFFFF bytes or characters
inline constexpr long kAscii85NoRoom = -255;  // the target must have five characters for each four bytes, or reverse

// Both give the length of what they have written.
long ZR_Ascii85Encode(std::span<const std::uint8_t> data, std::span<char> text);
long ZR_Ascii85Decode(std::string_view text, std::span<std::uint8_t> data);
