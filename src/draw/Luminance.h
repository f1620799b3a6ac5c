// Masks that show what is behind them as far as they are bright.
#pragma once

#include "draw/DrawContext.h"

bool ZR_HasPixels(CZR_DrawContext& context);  // a printer's page has none
// PopGroup, with each pixel as opaque as it was bright. Only where there are pixels.
DrawPattern ZR_PopGroupAsLuminance(CZR_DrawContext& context);
