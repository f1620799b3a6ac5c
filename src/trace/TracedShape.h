// Makes an object of traced ink, a unit a pixel.
#pragma once

#include "core/color/Color.h"
#include "document/objects/ObjectPtr.h"
#include "trace/core/Trace.h"

// It has a black fill and stroke. Null: there is no ink except specks, or it was cancelled.
ObjectPtr ZR_TraceShape(const BitPlane& ink, const TraceOptions& options = {},
                        const CZR_VyrnProgress* progress = nullptr);
ObjectPtr ZR_TraceOutlineHull(const BitPlane& ink,
                              const CZR_VyrnProgress* progress);  // one polygon around all ink; null: none

void ZR_ColorTraced(CZR_VyrnObject& shape, const CZR_Color& color);  // sets its fill and stroke
