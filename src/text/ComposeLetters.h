#pragma once

#include <string>
#include <string_view>

// Texts and names of a Mac, and texts out of PDF files, have their accents behind the letters: here they are one.
std::u16string ZR_ComposeLetters(std::u16string_view text);

// The letter that an accent was put on. The voicing marks of kana are none: they make other letters.
char16_t ZR_WithoutAccents(char16_t letter);
