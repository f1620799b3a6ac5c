// What a brush and an eraser do to the visible, unlocked objects of a page. Both clear its selection.
#pragma once

#include "pathops/Booleans.h"

struct IntFigure;

// The stroke, which is on no page, is united with the backmost object that it touches; of a group, with the frontmost
// such member. False: it touches none, and is the caller's to add.
bool ZR_MergeBrushStroke(CZR_VyrnPage& page, const CZR_VyrnObject& stroke);
// The eraser's area is taken out of all but pictures; without keepClosed, out of their outlines only. Gives the number
// of objects that have changed.
int ZR_EraseWithPath(CZR_VyrnPage& page, const CZR_VyrnObject& eraser, bool keepClosed);

// These are for tools that work like the eraser.
bool ZR_IsWithinReach(const CZR_VyrnObject& object, const CZR_VyrnObject& tool);  // by its box, and may be changed
bool ZR_Touches(const CZR_VyrnObject& piece, const IntFigure& area);
struct Erased {
  bool isTouched = false;
  ObjectPtr left{};  // null: nothing
};
// What is left of a group or text comes in a container of that kind.
Erased ZR_Erase(const CZR_VyrnObject& object, const IntFigure& area, BoolOp op, ObjectKind container);
