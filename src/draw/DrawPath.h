// Outlines of the document's paths on a context.
#pragma once

class CZR_DrawContext;
class CZR_VyrnPath;
struct PathSegment;

// Adds a sub-path to the context's path. At any zoom: what lies further out than cairo can count is cut off.
void ZR_AddPath(CZR_DrawContext& context, const CZR_VyrnPath& path);

// Strokes one segment, with a mark on each end that keeps its size at every zoom.
void ZR_DrawSegmentWithNodes(CZR_DrawContext& context, const PathSegment& segment);
