// What is cut of a printed sheet.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

class CZR_VyrnPage;

// The cut goes around each printed piece, and what lies on it stays printed. Only a closed shape with nothing in it
// that looks just like the piece is cut out of it, as a tag's hole is.
// - What overlaps is one piece, whatever its colors. Slits between its parts are closed where nobody sees them: up to
//   0.15 mm wide, or under the lines of a drawing from a file. One within a shape that the user has drawn is cut.
// - Texts, pictures and lines inside a drawing from a file are always printed.
// - On a picture that stands by itself any closed line without a fill is cut.
// - What the user has set for an object in the Style panel holds.
struct PrintedWays {
  bool outerIsSheet = false;  // the outer line is the sheet's edge, and all inside counts by itself, as stickers do
  bool printsHoles = false;   // such shapes are printed: they are places for stamps, say
  bool cutsFolds = false;     // dashed lines on a piece are cut, too
  bool cutsOwnLines = false;  // other lines on a piece that may be meant to be cut are cut, too
  bool joinsParts = false;    // parts of a drawing are one piece, where only its printed lines hold them together
};

// The lines that PrintedWays decides on.
struct PrintedLines {
  std::vector<CZR_VyrnObject*> holes{};
  std::vector<CZR_VyrnObject*> folds{};  // open dashed lines
  // Other lines that the user has drawn on a piece: one to tear it at, a tag's hole in a color of its own. White shapes
  // with nothing on them, too: they print nothing.
  std::vector<CZR_VyrnObject*> own{};
  bool haveHeldParts = false;  // joinsParts makes a difference: see HeldParts.h
};

// The objects are those that would be cut. What takes the place of some is added to `made`.
PrintedLines ZR_KeepPrinted(const CZR_VyrnPage& page, std::vector<CZR_VyrnObject*>& objects,
                            std::vector<ObjectPtr>& made, PrintedWays ways);
