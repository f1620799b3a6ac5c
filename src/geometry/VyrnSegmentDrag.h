// One segment under the pointer: pulled at a point of it, or divided there. Both move nodes where they are seen, and
// renew the boxes.
#pragma once

#include "geometry/VyrnPath.h"

class CZR_VyrnSegmentDrag {
 public:
  CZR_VyrnSegmentDrag(const PathSegment& segment, Point grabbed);
  // Moves the segment on by that much: a line as a whole, a curve where it was grabbed, between its ends.
  void Drag(Point by) const;

 private:
  PathSegment m_segment;
  double m_t = 0;
};

// Divides a segment at its point nearest to another one; the outline stays as it is.
CZR_VyrnPathPoint& ZR_InsertNode(const PathSegment& segment, Point near);
