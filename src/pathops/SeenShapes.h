// Filled shapes that lie on each other look like one if they have one color. If not, the upper one hides the lower
// one's edge. Cut as they are drawn, they would be cut through.
#pragma once

#include <functional>
#include <unordered_map>
#include <unordered_set>

#include "pathops/Inputs.h"

struct SeenShapes {
  // What is cut in place of an object. Null: nothing, as it is hidden, or is part of another one's piece.
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> instead{};
  std::size_t touching = 0;  // how many parts of drawings touch, so that they are one piece or could be
  std::unordered_set<const CZR_VyrnObject*> endsAt{};  // at whose edges others end; `others` and `laid` are among them
};

// Parts of one drawing from a file. They are seen as one where they touch, or where lines of their color do.
struct DrawnTogether {
  std::function<const void*(const CZR_VyrnObject&)> drawingOf{};  // null: the object belongs to none
  bool join = false;                                              // false: the touching parts are only counted
};

inline constexpr std::size_t kLeftOut = SIZE_MAX - 1;  // the group of what no pen draws now, though it hides others

// Finds what is seen of the filled shapes and outlines that one job cuts, or all pens draw. Only objects of one group
// hide or join each other. Which one is in front is told by the order of the page.
// 1. What lies under an opaque shape of another color is not cut. Transparent shapes and pictures hide nothing.
//    A line ends under a shape of its own color, too, unless it lies wholly inside: then it is a slit.
// 2. Shapes of one color whose edges cross are one piece, unless a line of another color is between them.
// 3. A shape that lies wholly inside another one of its color is cut out of it: new shapes are black, and
//    so are a wall and its window. So is a letter of which nearly all lies inside: the tail of a g may reach over the
//    edge of its plate.
//    If its color only looks the same (AlikeColors.h), it is a part of the other one: nobody draws a hole so.
// 4. Shapes that only touch stay apart. Both have the line between them, unless each line is to be cut once.
//    Parts of a drawing that touch are one piece, unless that would have no notch: then they are patches, or a puzzle.
// 5. What pens draw hides only what pens draw, but of all groups, as it is on one sheet. The edge between two groups is
//    drawn by the pen of the shape in front. A line of another color than its shape just ends where it is covered.
// Films overlap, so what other jobs cut hides nothing here, but:
// - `later` are on films that are laid on this one, with holes where this one is seen. Two shapes of this film
//   that lie on each other, with one of those between them or all along their edge, are one piece. So is an outline
//   without a fill with what lies in it on one of those, if that covers most of its inside.
// - `others` may be on the same sheet. The lower one of two shapes with one of them between ends at its edge.
// - `laid` are on the sheet before this film, or come on no film at all: under them, a shape ends at their edge.
SeenShapes ZR_FindSeenShapes(ObjectSpan objects, const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf,
                             ObjectSpan others = {},
                             const std::function<bool(const CZR_VyrnObject&)>& isLetter = nullptr, ObjectSpan laid = {},
                             ObjectSpan later = {}, const DrawnTogether& together = {});

bool ZR_HidesOthers(const CZR_VyrnObject& object);  // it is cut, and nothing shows through it
