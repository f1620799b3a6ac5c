// The ways in which PostScript and PDF files encode bytes.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// Up to its end mark; what is no digit of it is passed over. None: it is damaged.
std::optional<std::string> ZR_DecodeAscii85Text(std::string_view text);
std::optional<std::string> ZR_DecodeHexText(std::string_view digits);  // none: more than digits and white space
// None: more than `most` bytes. A run that is cut off gives what is there.
std::optional<std::string> ZR_DecodeRunLength(std::string_view data, std::size_t most);
std::size_t ZR_FindRunLengthEnd(std::string_view data);  // behind its end mark

struct Unpacked {
  std::string bytes{};  // what there was before a fault
  bool isWhole = false;
  bool isTooLarge = false;  // there are no bytes
  std::size_t taken = 0;    // of the packed ones
};
using SpendOnBytes = std::function<bool(std::size_t count)>;  // false: the work ends
Unpacked ZR_Inflate(std::string_view packed, std::size_t most, const SpendOnBytes& spend);
std::string ZR_Deflate(std::string_view bytes);  // throws std::bad_alloc
Unpacked ZR_DecodeLzw(std::string_view packed, bool changesEarly, std::size_t most, const SpendOnBytes& spend);

// The value of that number in a row of values with up to 32 bits each, the highest bit first. It must be there.
std::uint32_t ZR_GetSample(std::string_view row, std::size_t index, unsigned bits);
