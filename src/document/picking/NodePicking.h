// The node or segment that the pointer is on. Points are in inches.
#pragma once

#include <optional>

#include "geometry/VyrnPath.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

struct CZR_VyrnNodeHit {
  CZR_VyrnObject* object;
  CZR_VyrnPathPoint* node;             // an anchor, or a handle that is shown; null: a segment
  std::optional<PathSegment> segment;  // none: a node was hit
  double distance;                     // units
};

// Of the outline that is drawn. A node within reach comes before any segment.
std::optional<CZR_VyrnNodeHit> ZR_HitTestObjectNodes(CZR_VyrnObject& object, Point at, double zoom);
// The nearest of the selected objects; else of the others, also in groups.
std::optional<CZR_VyrnNodeHit> ZR_HitTestPageNodes(CZR_VyrnPage& page, Point at, double zoom);

// The anchors in an area, or all, with their objects, in place of what was selected.
void ZR_SelectNodes(CZR_VyrnPage& page, const std::optional<CZR_DoubleRect>& area);
// What is selected for its nodes to be shown: the object itself, or with the text that it carries.
CZR_VyrnObject& ZR_GetSelectedFor(CZR_VyrnObject& object);
