// The picture of a cutter around its material.
#pragma once

#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnCutter;

// The context counts in inches from the material's top left corner. `inch` is how many points one has in the view. The
// cutter's rail lies along the edge where its origin is: above or below a vertical mat, left or right of another one.
void ZR_DrawMachine(CZR_DrawContext& context, const CZR_VyrnCutter& cutter, Point media, bool isVertical, double inch);
