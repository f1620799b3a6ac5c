// Traces a picture of a few flat colours, and gives a shape for each colour.
#pragma once

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"
#include "trace/core/VyrnTraceSettings.h"

class CZR_Image;
class CZR_VyrnProgress;

// `indices` has one byte a pixel, and a palette from dark to light; a byte beyond the palette means a transparent
// pixel. Gives a group whose backmost layer is the lightest, and is named "1"; the crop's corner lies at 0, 0. Null:
// there is no layer, or it was cancelled.
ObjectPtr ZR_TraceColorLayers(const CZR_Image& indices, const CZR_Rect& crop, const CZR_VyrnTraceSettings& settings,
                              CZR_VyrnProgress* progress = nullptr);
