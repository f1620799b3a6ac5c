// A sticker is printed, and cut out along a line of its own. What was laid on it without a word, such as a name,
// belongs to the print.
#pragma once

#include <vector>

class CZR_VyrnObject;

// Of those to be cut, the plain ones inside the lines of others that are cut around a print, and those that lie on one
// of the printed objects inside any other cut line.
std::vector<const CZR_VyrnObject*> ZR_FindOnPrint(const std::vector<CZR_VyrnObject*>& objects,
                                                  const std::vector<CZR_VyrnObject*>& printed);
