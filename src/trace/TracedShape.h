// Traced ink as an object of the document, a pixel a unit.
#pragma once

#include "core/color/Color.h"
#include "document/objects/ObjectPtr.h"
#include "trace/core/Trace.h"

// Filled and stroked in black. Null: there is no ink but specks, or it was cancelled.
ObjectPtr ZR_TraceShape(const BitPlane& ink, const TraceOptions& options = {},
                        const CZR_VyrnProgress* progress = nullptr);
ObjectPtr ZR_TraceOutlineHull(const BitPlane& ink,
                              const CZR_VyrnProgress* progress);  // one polygon around all of it, or null

void ZR_ColorTraced(CZR_VyrnObject& shape, const CZR_Color& color);  // its fill and its stroke
