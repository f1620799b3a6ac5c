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
struct PrintedWays {
  bool outerIsSheet = false;  // the outer line is the sheet's edge, and all inside counts by itself, as stickers do
  bool cutsFolds = false;     // dashed lines on a piece are cut, too
};

// The objects are those that would be cut. What takes the place of some is added to `made`. Gives the folds that only
// `cutsFolds` has cut: open dashed lines.
std::vector<CZR_VyrnObject*> ZR_KeepPrinted(const CZR_VyrnPage& page, std::vector<CZR_VyrnObject*>& objects,
                                            std::vector<ObjectPtr>& made, PrintedWays ways);
