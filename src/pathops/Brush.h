// What a brush and an eraser do to the visible, unlocked objects of a page. Both clear its selection.
#pragma once

class CZR_VyrnObject;
class CZR_VyrnPage;

// The stroke, which is on no page, is united with the backmost object that it touches; of a group, with the frontmost
// such member. False: it touches none, and is the caller's to add.
bool ZR_MergeBrushStroke(CZR_VyrnPage& page, const CZR_VyrnObject& stroke);
// The eraser's area is taken out of all but pictures; without keepClosed, out of their outlines only. Gives the number
// of objects that have changed.
int ZR_EraseWithPath(CZR_VyrnPage& page, const CZR_VyrnObject& eraser, bool keepClosed);
