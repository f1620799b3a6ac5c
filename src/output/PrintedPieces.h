// What is cut of a printed sheet.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

class CZR_VyrnPage;

// The cut goes around each printed piece, and what lies on it stays printed. Only an empty closed shape that looks just
// like the piece's edge is cut there, too, as a tag's hole is.
// - What overlaps is one piece, whatever its colors.
// - Texts, pictures and lines inside a drawing from a file are always printed.
// - On a picture that stands by itself any closed line without a fill is cut.
// - What the user has set for an object in the Style panel holds.
// `outerIsSheet`: the outer line is the sheet's edge, and all inside counts by itself, as stickers on their sheet do.
// The objects are those that would be cut. What takes the place of some is added to `made`.
void ZR_KeepPrinted(const CZR_VyrnPage& page, std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made,
                    bool outerIsSheet);
