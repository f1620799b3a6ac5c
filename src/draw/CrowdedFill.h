// Fills outlines of which very many lines cross each other: cairo's time grows with the square of their number.
#pragma once

#include <cstddef>

class CZR_DrawContext;

// True if a path has more lines than there are pixels: nobody can tell one line from another.
bool ZR_HasMoreLinesThanPixels(CZR_DrawContext& context, std::size_t lines);

// Fills any path as the context's Fill does, with edges of 16 steps; `keep` leaves the path for a stroke. False, and
// nothing is drawn: the target has no pixels of its own or too many, or mixes colours in an unusual way.
bool ZR_FillCrowded(CZR_DrawContext& context, bool keep = false);
