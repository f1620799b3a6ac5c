// One segment under the pointer: pulled at a point of it, or divided there. Both move nodes where they are seen, and
// renew the boxes.
#pragma once

#include "geometry/VyrnPath.h"

class CZR_VyrnSegmentDrag {
 public:
  CZR_VyrnSegmentDrag(const PathSegment& segment, Point grabbed);
  // From where it is now. A line moves as it is; a curve keeps its ends, and the grabbed point goes that far.
  void Drag(Point by) const;

 private:
  PathSegment m_segment;
  double m_t = 0;
};

// At its point nearest to that one; the outline stays as it is.
CZR_VyrnPathPoint& ZR_InsertNode(const PathSegment& segment, Point near);
