// Fills outlines of which very many lines cross each other: cairo's time grows with the square of their number.
#pragma once

#include <cstddef>

class CZR_DrawContext;

// More lines than pixels: nobody can tell one of them.
bool ZR_HasMoreLinesThanPixels(CZR_DrawContext& context, std::size_t lines);

// Like the context's Fill, but edges have 16 steps. False, and nothing is drawn: the target is no picture,
// or mixes colours in a way of its own.
bool ZR_FillCrowded(CZR_DrawContext& context, bool keep = false);
