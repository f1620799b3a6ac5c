// Before something is cut or printed: letters that their font does not have.
#pragma once

#include <span>

#include "core/text/String.h"

class CZR_VyrnObject;

CZR_String ZR_SayLackingLetters(std::span<const CZR_VyrnObject* const> objects);  // empty: there are none
// Before a print. What is told once is not told again while the program runs; false: the user changes them first.
bool ZR_ConfirmLackingLetters(const CZR_VyrnObject& root);
