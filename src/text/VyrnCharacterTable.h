// The first letters of a font that show something, for the design library.
#pragma once

#include "text/VyrnObjectGlyph.h"

enum class Characters { OfTheFont, First255 };

// At most 80, each at the size of one inch; none has the outline of the one before it.
std::vector<LetterPtr> ZR_MakeCharacterTable(const CZR_VyrnFontRef& font, Characters which);
