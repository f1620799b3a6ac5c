// Outlines of the document's paths on a context.
#pragma once

#include <cstddef>

class CZR_DrawContext;
class CZR_VyrnPath;
struct PathSegment;

// Adds a sub-path to the context's path. It can be used at any zoom: what lies further out than
// cairo can count is cut off.
void ZR_AddPath(CZR_DrawContext& context, const CZR_VyrnPath& path);

// Adds a sub-path for the screen only: parts outside the context's clip are left out, and so are bends smaller than
// a part of a pixel. `reach` is how far its stroke goes beyond it, in the context's units. Gives the number of
// segments that were added.
std::size_t ZR_AddSeenPath(CZR_DrawContext& context, const CZR_VyrnPath& path, double reach);

// A path of so many segments is crowded: cairo's time grows faster than their number. Callers save some of it from here
// or from a multiple on.
inline constexpr std::size_t kCrowded = 4'000;
// Fills and strokes without smooth edges until Restore, if the path has very many segments (8 * kCrowded).
void ZR_CoarsenEdges(CZR_DrawContext& context, std::size_t segments);
// Strokes the context's path in short parts, which takes less time, and clears it. They overlap, so it is for opaque
// colours, and have no dashes.
void ZR_StrokeInParts(CZR_DrawContext& context);

// Strokes one segment, with a mark on each end that keeps its size at every zoom.
void ZR_DrawSegmentWithNodes(CZR_DrawContext& context, const PathSegment& segment);
