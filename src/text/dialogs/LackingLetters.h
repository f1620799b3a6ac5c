// Before something is cut or printed: letters that their font does not have.
#pragma once

#include <span>

#include "core/text/String.h"

class CZR_VyrnObject;

namespace Text {
inline constexpr TextId kLackingLetters{15101};  // which has that list
}
CZR_String ZR_ListLackingLetters(std::span<const CZR_VyrnObject* const> objects);  // empty: there are none
// Before a print. What is told once is not told again while the program runs; false: the user changes them first.
bool ZR_ConfirmLackingLetters(const CZR_VyrnObject& root);
