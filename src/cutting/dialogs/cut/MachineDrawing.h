// The picture of a cutter around its material.
#pragma once

#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnCutter;

// The context counts inches from the material's top left corner, each of so many points in the view. The rail lies
// along the edge at which the cutter's origin is.
void ZR_DrawMachine(CZR_DrawContext& context, const CZR_VyrnCutter& cutter, Point media, bool isVertical, double inch);
