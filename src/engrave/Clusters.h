// The areas in which a pen's raster is sent, so that the head does not travel over much that is empty.
#pragma once

#include "engrave/PenPicture.h"

// Joins boxes until none overlaps or touches another. A joined one takes the place of its first box.
void ZR_MergeOverlapping(std::vector<CZR_DoubleRect>& boxes);

// Divides a box into the patches of ink in it. Patches side by side, with a gap below `distance`, are joined; if there
// are none such, the box stays whole. In units.
std::vector<CZR_DoubleRect> ZR_RefineCluster(const PenPicture& picture, const CZR_DoubleRect& box, double distance);
