// Warns before something is printed if fonts lack some of its letters. Before a cut, CutDoubts.cpp asks by the same
// list.
#pragma once

#include <span>

#include "core/text/String.h"

class CZR_VyrnObject;

namespace Text {
inline constexpr TextId kLackingLetters{15101};  // the question, with "%s" for the list of the letters
}
CZR_String ZR_ListLackingLetters(std::span<const CZR_VyrnObject* const> objects);  // empty: there are none
// Asks before a print, but only once for each letter while the program runs. False: the user
// wants to change them first.
bool ZR_ConfirmLackingLetters(const CZR_VyrnObject& root);
