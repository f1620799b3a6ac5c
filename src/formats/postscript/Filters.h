// Encodes and decodes bytes as PostScript and PDF files do.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// Decodes up to the end mark, and skips bytes that are no digits. None: the text is damaged.
std::optional<std::string> ZR_DecodeAscii85Text(std::string_view text);
std::optional<std::string> ZR_DecodeHexText(std::string_view digits);  // none: more than digits and white space
// None: the result has more than `most` bytes. If a run is cut off, what is there is given.
std::optional<std::string> ZR_DecodeRunLength(std::string_view data, std::size_t most);
std::size_t ZR_FindRunLengthEnd(std::string_view data);  // the place behind the end mark

struct Unpacked {
  std::string bytes{};  // as far as there was no fault
  bool isWhole = false;
  bool isTooLarge = false;  // `bytes` is empty
  std::size_t taken = 0;    // how many packed bytes were read
};
using SpendOnBytes = std::function<bool(std::size_t count)>;  // false: decoding must end
Unpacked ZR_Inflate(std::string_view packed, std::size_t most, const SpendOnBytes& spend);
std::string ZR_Deflate(std::string_view bytes);  // throws std::bad_alloc
// `changesEarly`: codes become longer one code before they must, as in most files.
Unpacked ZR_DecodeLzw(std::string_view packed, bool changesEarly, std::size_t most, const SpendOnBytes& spend);

// Gives a value from a row of values of up to 32 bits each, with the highest bit first. The row must be long enough.
std::uint32_t ZR_GetSample(std::string_view row, std::size_t index, unsigned bits);
