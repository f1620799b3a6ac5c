// Warns before something is cut or printed if fonts lack some of its letters.
#pragma once

#include <span>

#include "core/text/String.h"

class CZR_VyrnObject;

namespace Text {
inline constexpr TextId kLackingLetters{15101};  // the text in which that list stands
}
CZR_String ZR_ListLackingLetters(std::span<const CZR_VyrnObject* const> objects);  // empty: there are none
// Asks before a print, but only once for each letter while the program runs. False: the user
// wants to change them first.
bool ZR_ConfirmLackingLetters(const CZR_VyrnObject& root);
