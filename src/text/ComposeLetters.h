#pragma once

#include <string>
#include <string_view>

// Joins letters with the accents that follow them. Texts and file names of a Mac, and texts from PDF
// files, have these apart.
std::u16string ZR_ComposeLetters(std::u16string_view text);

// Gives the letter without its accent: the library's search finds "Café" by "Cafe". The voicing marks of kana count as
// parts of the letter, since they make another one.
char16_t ZR_WithoutAccents(char16_t letter);
