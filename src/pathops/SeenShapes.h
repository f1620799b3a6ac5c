// Filled shapes that lie on each other are seen as one where they have one colour, and the lower one's edge is hidden
// where they have several. Cut as they are, they would be cut through.
#pragma once

#include <functional>
#include <unordered_map>

#include "pathops/Inputs.h"

struct SeenShapes {
  // What is cut in place of a shape; null: another one has its part of the edge, or nothing of that is seen.
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> instead{};
  std::size_t touching = 0;  // the parts of drawings that are one piece, or could be, as they touch
};

// Parts of one drawing from a file. They are seen as one where they touch, or where lines of their color do.
struct DrawnTogether {
  std::function<const void*(const CZR_VyrnObject&)> drawingOf{};  // null: the object belongs to none
  bool join = false;                                              // false: the touching parts are only counted
};

// Of filled shapes that are cut, also as a lattice. Objects of one group are treated alike; only such have to do with
// each other. They have their places in the page's order.
// 1. What lies under an opaque shape of another colour is not cut. Others hide nothing, and neither do pictures.
//    A line ends under one of its own colour, too, unless it lies wholly inside: then it is a slit.
// 2. Shapes of one colour whose edges cross are one piece, unless a line of another colour is between them.
// 3. One that lies wholly inside another of its colour is cut out of it: new shapes are black on black. So is a letter
//    of which nearly all does: the tail of a g may reach over the edge of its plate.
// 4. Those that only touch stay apart. Both have the line between them; who cuts each line once does so with that.
//    Parts of a drawing are one piece, unless that would have no notch: then they are patches, or a puzzle.
// What other jobs cut hides nothing here, as films overlap, but:
// - `later` are on films that are laid on this one, with holes where this one is seen. Pieces of this film that lie on
//   each other with one of those between them are one.
// - `others` may be on the same sheet. The lower one of two pieces with one of them between ends at its edge.
// - `laid` are on the sheet before this film, or come on no film at all: under them a piece ends at their edge.
SeenShapes ZR_FindSeenShapes(ObjectSpan objects, const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf,
                             ObjectSpan others = {},
                             const std::function<bool(const CZR_VyrnObject&)>& isLetter = nullptr, ObjectSpan laid = {},
                             ObjectSpan later = {}, const DrawnTogether& together = {});

bool ZR_HidesOthers(const CZR_VyrnObject& object);  // it is cut, and nothing shows through it
