// Filled shapes that lie on each other are seen as one where they have one colour, and the lower one's edge is hidden
// where they have several. Cut as they are, they would be cut through.
#pragma once

#include <functional>
#include <unordered_map>

#include "pathops/Inputs.h"

struct SeenShapes {
  // What is cut in place of a shape; null: another one has its part of the edge, or nothing of that is seen.
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> instead{};
};

// Of filled shapes that are cut, also as a lattice. What nothing shows through hides others. Objects of one group are
// treated alike; only such have to do with each other. They have their places in the page's order. One that lies in
// another of its colour stays: whoever puts it there wants a hole, unless it covers one. The letters of a word go
// together. Neighbours of one colour are one area in a drawing from elsewhere; those that were drawn here are tiles,
// with one line between them.
SeenShapes ZR_FindSeenShapes(ObjectSpan objects, const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf);

bool ZR_HidesOthers(const CZR_VyrnObject& object);  // it is cut, and nothing shows through it
