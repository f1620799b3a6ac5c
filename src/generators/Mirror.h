// Makes objects symmetric: one side of an axis is kept, and its mirror image replaces the other side.
#pragma once

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

enum class MirrorMode : int { LeftToRight, RightToLeft, TopToBottom, BottomToTop };

struct CZR_VyrnSymmetricalMirrorParams {
  MirrorMode mode = MirrorMode::LeftToRight;
  Point center{};  // inches; the axis runs through it
  bool addCenterLine = false;

  bool IsAxisVertical() const { return mode == MirrorMode::LeftToRight || mode == MirrorMode::RightToLeft; }
  bool KeepsFirstSide() const { return mode == MirrorMode::LeftToRight || mode == MirrorMode::TopToBottom; }
};

// Gives the object's symmetric form, in its place. Null: nothing is left. Outlines that meet the axis are joined with
// their images, and effects are built anew. A group or text that crosses the axis becomes a folder. Pictures, and
// hidden or locked objects, stay as they are.
ObjectPtr ZR_Mirrored(const CZR_VyrnObject& object, const CZR_VyrnSymmetricalMirrorParams& params);
