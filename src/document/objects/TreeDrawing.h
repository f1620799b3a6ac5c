// Objects as they are seen together: what lies in front in a clipping or masking group acts on its other members.
#pragma once

#include <span>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_DrawContext;

bool ZR_IsClipping(const CZR_VyrnObject& object);  // clipping or masking: such a group must be drawn as a whole
// Leaves out the member that clips or masks the others: it is never seen itself, and keeps its own look
// when the group's changes.
std::span<const ObjectPtr> ZR_GetShownMembers(const CZR_VyrnObject& group);
const CZR_VyrnObject* ZR_GetGroupClippedBy(const CZR_VyrnObject& object);  // alone or with others; null: none
// True for a group that is marked so, and for one that holds a picture and nothing but its cut lines,
// as an imported PNG does.
bool ZR_IsPrintAndCut(const CZR_VyrnObject& object);
CZR_DoubleRect ZR_GetPaintedBox(const CZR_VyrnObject& object);  // around all that is painted, with strokes and effects
// Gives flags that make a cut line visible on the screen, if the object has neither fill nor stroke.
DrawFlags ZR_FlagsToShowCutLine(const CZR_VyrnObject& object);
bool ZR_IsLeftOut(const CZR_VyrnObject& leaf, DrawFlags flags);  // true: hidden, or not asked for by the flags
// How objects are drawn for prints and files: use it with a DrawColors::previewFill of 1, by which nothing is pale.
// Without DrawFlags::PreviewFill, masks would not count by their brightness.
inline constexpr DrawFlags kAsExported =
    DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::PreviewFill | DrawFlags::FullResolution;
// Draws an object and all below it. A member that is left out still clips the others.
void ZR_DrawTree(const CZR_VyrnObject& object, CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors = {},
                 bool (*isLeftOut)(const CZR_VyrnObject& leaf) = nullptr);
// Draws the leaf alone, clipped by the groups above it.
void ZR_DrawAsClipped(const CZR_VyrnObject& leaf, CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors);
void ZR_DrawFitted(const CZR_VyrnObject& object, CZR_DrawContext& context, const CZR_Rect& rect, DrawFlags flags,
                   const DrawColors& colors);
