// Makes objects symmetric: what lies on one side of an axis is kept, and its image takes the place of the rest.
#pragma once

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

enum class MirrorMode : int { LeftToRight, RightToLeft, TopToBottom, BottomToTop };

struct CZR_VyrnSymmetricalMirrorParams {
  MirrorMode mode = MirrorMode::LeftToRight;
  Point center{};  // inches; the axis runs through it
  bool addCenterLine = false;

  bool IsAxisVertical() const { return mode <= MirrorMode::RightToLeft; }
  bool KeepsFirstSide() const { return mode == MirrorMode::LeftToRight || mode == MirrorMode::TopToBottom; }
};

// What takes the object's place, where it is seen. Null: nothing is left. Outlines that meet the axis are joined with
// their images, and effects are built anew. A group or a text that crosses the axis becomes a folder. Pictures and what
// is hidden or locked stay as they are.
ObjectPtr ZR_Mirrored(const CZR_VyrnObject& object, const CZR_VyrnSymmetricalMirrorParams& params);
