// What the writers of this folder put out: the sub-paths that a cutter would follow.
#pragma once

#include "geometry/VyrnPathList.h"
#include "output/VyrnOutputPrep.h"

// A page's objects, back to front, welded, dashed and kept within the mat's usable area. They live as long as `prep`.
std::vector<CZR_VyrnObject*> ZR_PrepareForCutting(const CZR_VyrnPage& page, CZR_VyrnOutputPrep& prep);

bool ZR_HasAnythingToCut(const CZR_VyrnPage& page);  // there; welding and dashes change nothing of that

bool ZR_IsBeyondReach(const CZR_VyrnPage& page);  // some of that: it is cut off, or left out

// What machines that take drawings can move and leave out by itself: an object at the top of the page, or in a folder
// there, as imports are.
std::vector<CZR_VyrnObject*> ZR_ListPieces(const CZR_VyrnObject& root);

struct CutOutline {
  const CZR_VyrnObject& object;
  const CZR_VyrnPath& path;  // has two nodes or more
};
// With their effects; a blackout has no holes.
std::vector<CutOutline> ZR_GetCutOutlines(std::span<CZR_VyrnObject* const> objects);
CZR_DoubleRect ZR_BoundsOf(std::span<const CutOutline> outlines);
