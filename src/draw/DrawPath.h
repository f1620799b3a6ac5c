// Outlines of the document's paths on a context.
#pragma once

#include <cstddef>

class CZR_DrawContext;
class CZR_VyrnPath;
struct PathSegment;

// Adds a sub-path to the context's path. At any zoom: what lies further out than cairo can count is cut off.
void ZR_AddPath(CZR_DrawContext& context, const CZR_VyrnPath& path);

// Adds it for views alone: it leaves out what cannot be seen through the context's clip, and of a long sub-path what
// turns within a part of a pixel. `reach` is how far its stroke goes, in the context's units. Gives the segments that
// it adds.
std::size_t ZR_AddSeenPath(CZR_DrawContext& context, const CZR_VyrnPath& path, double reach);

// So many segments in one place cross each other, and cairo's time grows faster than they do.
inline constexpr std::size_t kCrowded = 4'000;
void ZR_CoarsenEdges(CZR_DrawContext& context, std::size_t segments);  // of all that is painted until Restore
void ZR_StrokeInParts(
    CZR_DrawContext& context);  // the context's path, which is cleared; they overlap, and show no dashes

// Strokes one segment, with a mark on each end that keeps its size at every zoom.
void ZR_DrawSegmentWithNodes(CZR_DrawContext& context, const PathSegment& segment);
