// The fonts that letters are set in. They are counted when somebody asks.
#pragma once

#include <map>
#include <span>

#include "text/VyrnFontRef.h"

class CZR_VyrnDocument;
class CZR_VyrnObject;

struct FontUse {
  CZR_VyrnFontRef font{};  // without bold and italic
  long letters = 0;
};
using CZR_VyrnFontUsage = std::map<CZR_String, FontUse>;  // by name

void ZR_CountFonts(const CZR_VyrnObject& root, CZR_VyrnFontUsage& usage);  // adds to it
void ZR_CountFonts(const CZR_VyrnDocument& document, CZR_VyrnFontUsage& usage);

// Letters that are shown, by the font that lacks them: another one's stand there, or boxes.
std::map<CZR_String, std::u16string> ZR_FindLackingLetters(std::span<const CZR_VyrnObject* const> objects);

// Letters whose font is no longer missing know it again, and keep their outlines.
void ZR_FindMissingFonts(CZR_VyrnDocument& document);

// Letters in a font of such a name get the other one. An open edit records that.
void ZR_ReplaceFonts(CZR_VyrnDocument& document, const std::map<CZR_String, CZR_VyrnFontRef>& fonts);
