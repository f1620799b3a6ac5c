// Folds that a blade would cut through like the edge. These lines are folds:
// - A straight line from edge to edge of a piece, or the piece would fall in two. So are several that the pen tool has
//   joined: a line whose corners all lie on the edge.
// - Any line inside a mere outline that has another color or layer than the line. A closed line that stands alone is
//   none: it is a window.
// What lies on a filled shape is part of a picture, and a thick line is seen as a stripe (ThickLines.h).
#pragma once

#include <functional>
#include <span>
#include <unordered_map>

#include "core/text/String.h"
#include "document/objects/ObjectPtr.h"

struct Folds {
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> dashed{};  // with dashes in their place, as from the Style panel
  std::size_t likeEdge = 0;  // others, in mere outlines that look just like them: they may be meant to be cut through
};

// Gives copies with dashes for the folds that the blade of their piece's edge would cut. `nameBlade` gives an empty
// name for lines that are drawn. Folds that look like their edge get dashes only with `alsoLikeEdge`, and are counted
// only if no others get some.
Folds ZR_PerforateFolds(std::span<CZR_VyrnObject* const> objects,
                        const std::function<CZR_String(const CZR_VyrnObject&)>& nameBlade, bool alsoLikeEdge = false);
