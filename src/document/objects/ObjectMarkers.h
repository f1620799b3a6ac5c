// What is drawn on top of an object's own look: marks of nodes and handles, which keep their size at every zoom, and
// the colours of the cut preview.
#pragma once

#include <span>

#include "document/objects/ObjectFlags.h"

class CZR_DrawContext;
class CZR_VyrnObject;
class CZR_VyrnPathPoint;

void ZR_DrawNodes(CZR_DrawContext& context, std::span<const CZR_VyrnObject* const> objects, DrawFlags flags);
void ZR_DrawNodes(CZR_DrawContext& context, const CZR_VyrnObject& object, DrawFlags flags);
void ZR_DrawEndMarkers(CZR_DrawContext& context, const CZR_VyrnObject& object);  // where each sub-path ends
void ZR_DrawNodeMarker(CZR_DrawContext& context, const CZR_VyrnPathPoint& node, unsigned packedColor, DrawFlags flags);

// Sets the colour and width in which the cut preview strokes an outline. For an object that a pen draws it also strokes
// a broad, pale line below, along the context's path, which stays. The width is that of the object's stroke in units,
// but is taken as pixels for most objects, so that lines are seen at every zoom.
void ZR_PrepareCutPreview(CZR_DrawContext& context, const CZR_VyrnObject& object, DrawFlags flags, double width);
