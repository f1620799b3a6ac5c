// The areas in which a pen's raster is sent, so that the head does not travel over much that is empty.
#pragma once

#include "engrave/PenPicture.h"

// Joins boxes until none overlaps or touches another. A joined one takes the place of its first box.
void ZR_MergeOverlapping(std::vector<CZR_DoubleRect>& boxes);

// The patches of ink in the box, in place of it. Those that lie side by side, nearer than the distance, are one; where
// no two do, the box itself is given. In units.
std::vector<CZR_DoubleRect> ZR_RefineCluster(const PenPicture& picture, const CZR_DoubleRect& box, double distance);
