// A picture of a few flat colours as a shape for each.
#pragma once

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"
#include "trace/core/VyrnTraceSettings.h"

class CZR_Image;
class CZR_VyrnProgress;

// `indices` has a byte a pixel and a palette from dark to light; a byte beyond the palette is transparent. Gives a
// group with the lightest layer at the back, named "1", and the crop's corner at 0, 0. Null: no layer, or cancelled.
ObjectPtr ZR_TraceColorLayers(const CZR_Image& indices, const CZR_Rect& crop, const CZR_VyrnTraceSettings& settings,
                              CZR_VyrnProgress* progress = nullptr);
