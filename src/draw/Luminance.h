// Masks by brightness, as SVG and PDF have them: what lies behind is shown as far as the mask is bright.
#pragma once

#include "draw/DrawContext.h"

bool ZR_HasPixels(CZR_DrawContext& context);  // false for a printer's page
// As cairo's PopGroup, but each pixel is as opaque as it was bright. The context must have pixels.
DrawPattern ZR_PopGroupAsLuminance(CZR_DrawContext& context);
