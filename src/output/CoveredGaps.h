// Gaps between a drawing's shapes that nobody sees, as its lines cover them.
#pragma once

#include "pathops/ClipperBridge.h"

bool ZR_HasOpaqueLine(const CZR_VyrnObject& object);

// What such lines cover of the gaps in an area, all the way across.
IntPolygons ZR_FindCoveredGaps(const ObjectList& lines, const IntPolygons& area);
