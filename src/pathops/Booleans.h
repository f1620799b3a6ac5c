// Areas combined. Groups and texts count as the union of all in them; within one outline, overlaps are holes.
// Null: nothing is left, or it has failed.
#pragma once

#include "pathops/Remains.h"

enum class BoolOp {
  Union,
  Intersection,
  Difference,
  LinesDifference,
  Xor
};  // differences: a less b; Lines: a's outline

// One shape with a's look.
ObjectPtr ZR_Combine(const CZR_VyrnObject& a, const CZR_VyrnObject& b, BoolOp op, bool simplify);
// One shape with the look of the first piece. A single piece is enough: then its own crossings are resolved.
ObjectPtr ZR_Unite(ObjectSpan objects, bool simplify, RenderFlags read = kOutlineOfRemains);
// One shape with all sub-paths as they are, and the look of the first object.
ObjectPtr ZR_Merge(ObjectSpan objects);
// A Group or Folder with what is left of each piece of a, in that piece's look.
ObjectPtr ZR_CombinePieces(const CZR_VyrnObject& a, const CZR_VyrnObject& b, BoolOp op, bool simplify,
                           ObjectKind container);

// The commands: the result takes the place of the inputs. Null: the page is as it was.
CZR_VyrnObject* ZR_WeldObjects(ObjectSpan inputs, bool simplify);  // at least two pieces
CZR_VyrnObject* ZR_MergeObjects(ObjectSpan inputs);
enum class PairOp { Intersection, Exclude, FrontMinusBack, BackMinusFront };
CZR_VyrnObject* ZR_CombineObjects(ObjectSpan inputs, PairOp op, bool simplify);  // exactly two
