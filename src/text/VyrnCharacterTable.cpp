/*
 * Makes a letter from one character after another, and keeps those that have paths until the table
 * is full.
 */
#include "text/VyrnCharacterTable.h"

#include <numeric>

std::vector<LetterPtr> ZR_MakeCharacterTable(const CZR_VyrnFontRef& font, Characters which) {
  constexpr std::size_t kMost = 80;
  const FontFace* const face = font.GetFace();
  if (!face) return {};
  std::u16string characters = which == Characters::OfTheFont ? face->GetCharacters() : std::u16string();
  // A font that gives no characters also falls back to the codes 0 to 254.
  if (characters.empty()) {
    characters.resize(255);
    std::iota(characters.begin(), characters.end(), u'\0');
  }
  std::vector<LetterPtr> letters;
  for (std::size_t i = 0; i < characters.size() && letters.size() < kMost; ++i) {
    LetterPtr letter = CZR_VyrnObjectGlyph::CreateFromText(characters[i], {.font = font});
    if (!letter || letter->GetPathList().GetPaths().empty()) continue;
    // Compared with the last kept letter alone: outlines A, B, A all stay, while A, A gives one.
    if (letters.empty() || !letters.back()->HasSameOutline(*letter)) letters.push_back(std::move(letter));
  }
  return letters;
}
