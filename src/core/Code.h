// Four characters that name a command, an answer or a control.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

using Code = std::uint32_t;

// "ok  "_code; the first character is the highest byte, as resources and saved settings have it.
consteval Code operator""_code(const char* text, std::size_t length) {
  if (length != 4) throw "a code has four characters";
  Code code = 0;
  for (std::size_t i = 0; i < 4; ++i) code = code << 8 | static_cast<unsigned char>(text[i]);
  return code;
}

// What ends a dialog or a message box. A third button, whatever it says, is No.
namespace Answer {
inline constexpr Code kOk = "ok  "_code, kCancel = "not!"_code, kNo = "No!!"_code;
}

inline std::string ZR_CodeText(Code code) {
  return {char(code >> 24), char(code >> 16), char(code >> 8), char(code)};
}
