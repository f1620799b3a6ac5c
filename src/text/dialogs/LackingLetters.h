// Before something is cut or printed: letters that their font does not have.
#pragma once

class CZR_VyrnObject;

// What is told once is not told again while the program runs. False: the user would rather change them first.
bool ZR_ConfirmLackingLetters(const CZR_VyrnObject& root);
