// Areas combined. Groups and texts count as the union of all in them; within one outline, overlaps are holes.
// Null: nothing is left, or it has failed.
#pragma once

#include <functional>

#include "geometry/PageUnits.h"
#include "pathops/Inputs.h"
#include "pathops/Smoothing.h"

// Differences are a less b; LinesDifference takes b out of a's outline only, which is left open there.
enum class BoolOp { Union, Intersection, Difference, LinesDifference, Xor };

// One shape with a's look.
ObjectPtr ZR_Combine(const CZR_VyrnObject& a, const CZR_VyrnObject& b, BoolOp op, Smoothing smoothing);
// Unions join what is closer than that, or it would be cut apart; but a slit within one outline stays.
inline constexpr double kJoinedGap = 0.02 / 25.4 * kUnitsPerInch;
// One shape with the look of the first piece. A single piece is enough: then its own crossings are resolved.
ObjectPtr ZR_Unite(ObjectSpan objects, Smoothing smoothing, RenderFlags read = kOutlineOfRemains);
// The same without what is left of gaps between pieces that all but touch.
ObjectPtr ZR_UniteToCut(ObjectSpan objects, Smoothing smoothing);
// The union of what is made of many objects and lies over its neighbours, as shadows and solids do. All nodes are kept.
// `make` is called on several threads; null, and so is the result: it has failed.
ObjectPtr ZR_UniteNear(ObjectSpan objects, const std::function<ObjectPtr(const CZR_VyrnObject& object)>& make);
void ZR_SimplifyUnion(CZR_VyrnObject& shape);  // drops the nodes that such a union can do without
// What a piece fills, where its outline would fill something else by even and odd; else null.
ObjectPtr ZR_ForEvenOdd(const CZR_VyrnObject& piece);
// One shape with all sub-paths as they are, and the look of the first object.
ObjectPtr ZR_Merge(ObjectSpan objects);
// A Group or Folder with what is left of each piece of a, in that piece's look. Differences and intersections only.
ObjectPtr ZR_CombinePieces(const CZR_VyrnObject& a, const CZR_VyrnObject& b, BoolOp op, Smoothing smoothing,
                           ObjectKind container);
// What is left of each of the objects; null for those of which nothing is left, and those that have failed.
std::vector<ObjectPtr> ZR_CombineEach(ObjectSpan objects, const PieceList& b, BoolOp op, Smoothing smoothing,
                                      ObjectKind container);

// What the commands make of the inputs, which are only read, and none of them a picture; to be put in by
// ZR_ReplaceWith.
struct Combined {
  ObjectPtr result{};                      // null: nothing is left, or it has failed
  const CZR_VyrnObject* anchor = nullptr;  // the input whose place the result takes
};
Combined ZR_BuildWeld(ObjectSpan inputs, Smoothing smoothing);  // at least two pieces
enum class PairOp { Intersection, Exclude, FrontMinusBack, BackMinusFront };
// Exactly two, or a folder with two; differences take all others out of the one at the front or back.
Combined ZR_BuildCombined(ObjectSpan inputs, PairOp op, Smoothing smoothing);

// The result takes the place of the inputs; pictures take no part, and stay. Null: the page is as it was.
CZR_VyrnObject* ZR_MergeObjects(ObjectSpan inputs);
