// The areas in which a pen's raster is sent, so that the head does not travel over much that is empty.
#pragma once

#include "engrave/PenPicture.h"

// Until none overlaps or touches another. They keep the order of their first members.
void ZR_MergeOverlapping(std::vector<CZR_DoubleRect>& boxes);

// In units. Where patches of ink in the box lie side by side, nearer than the distance, they are joined, and the
// patches stand for the box; where none do, it stays.
std::vector<CZR_DoubleRect> ZR_RefineCluster(const PenPicture& picture, const CZR_DoubleRect& box, double distance);
