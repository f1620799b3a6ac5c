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

// Looks at the outline that is drawn. A node within reach comes before any segment.
std::optional<CZR_VyrnNodeHit> ZR_HitTestObjectNodes(CZR_VyrnObject& object, Point at, double zoom);
// Looks at the selected objects first, then at the others, also within groups, and gives the nearest hit.
std::optional<CZR_VyrnNodeHit> ZR_HitTestPageNodes(CZR_VyrnPage& page, Point at, double zoom);

// Selects the anchors in an area, with their objects, or all anchors and all objects; nothing else stays selected.
void ZR_SelectNodes(CZR_VyrnPage& page, const std::optional<CZR_DoubleRect>& area);
// Gives the object to select so that this one's nodes are shown: itself or, if it carries a text, both together.
CZR_VyrnObject& ZR_GetSelectedFor(CZR_VyrnObject& object);
