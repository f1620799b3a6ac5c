#pragma once

#include <string>
#include <string_view>

// Texts and names of a Mac, and texts out of PDF files, have their accents behind the letters: here they are one.
std::u16string ZR_ComposeLetters(std::u16string_view text);
