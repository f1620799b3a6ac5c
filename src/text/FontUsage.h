// Counts the letters in each font, and finds letters whose font lacks them or is missing.
#pragma once

#include <map>
#include <span>

#include "text/VyrnFontRef.h"

class CZR_VyrnDocument;
class CZR_VyrnObject;

struct FontUse {
  CZR_VyrnFontRef font{};  // the plain font: bold and italic count with it
  long letters = 0;
};
using CZR_VyrnFontUsage = std::map<CZR_String, FontUse>;  // the key is the font's name

void ZR_CountFonts(const CZR_VyrnObject& root, CZR_VyrnFontUsage& usage);  // adds to `usage`
void ZR_CountFonts(const CZR_VyrnDocument& document, CZR_VyrnFontUsage& usage);

// Gives visible letters that their font does not have, by that font: another font's letters are shown there, or boxes.
std::map<CZR_String, std::u16string> ZR_FindLackingLetters(std::span<const CZR_VyrnObject* const> objects);

// Binds letters to their font again, if it is no longer missing. They keep their outlines.
void ZR_FindMissingFonts(CZR_VyrnDocument& document);

// Gives letters in the fonts of these names the other fonts. If an edit is open, it records that.
void ZR_ReplaceFonts(CZR_VyrnDocument& document, const std::map<CZR_String, CZR_VyrnFontRef>& fonts);
