// Objects as they are seen together: what lies in front in a clipping or masking group acts on its other members.
#pragma once

#include <span>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_DrawContext;

bool ZR_IsClipping(const CZR_VyrnObject& object);  // or masking: such a group can only be drawn as a whole
// Without what clips or masks the others: that is never seen itself, and what changes their look leaves it alone.
std::span<const ObjectPtr> ZR_GetShownMembers(const CZR_VyrnObject& group);
const CZR_VyrnObject* ZR_GetGroupClippedBy(const CZR_VyrnObject& object);  // or by what holds it; null: by none
// A group that says so, or one picture and nothing but its cut lines, as a PNG is imported.
bool ZR_IsPrintAndCut(const CZR_VyrnObject& object);
CZR_DoubleRect ZR_GetPaintedBox(const CZR_VyrnObject& object);  // with strokes, and what is built from it
// What to add on the screen for a line that is cut, but has neither fill nor stroke to be seen by.
DrawFlags ZR_FlagsToShowCutLine(const CZR_VyrnObject& object);
bool ZR_IsLeftOut(const CZR_VyrnObject& leaf, DrawFlags flags);  // hidden, or not asked for
// What is left out still clips.
void ZR_DrawTree(const CZR_VyrnObject& object, CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors = {},
                 bool (*isLeftOut)(const CZR_VyrnObject& leaf) = nullptr);
// Alone, by its groups.
void ZR_DrawAsClipped(const CZR_VyrnObject& leaf, CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors);
void ZR_DrawFitted(const CZR_VyrnObject& object, CZR_DrawContext& context, const CZR_Rect& rect, DrawFlags flags,
                   const DrawColors& colors);
