// The soft shadow of something that is drawn.
#pragma once

#include <functional>

#include "output/VyrnImageExportOptions.h"

class CZR_DrawContext;

// Onto a picture whose user space is its pixels. `draw` paints what casts it, in those pixels and where the shadow is
// to lie, all inside `area`. False: no memory.
bool ZR_PaintShadow(CZR_DrawContext& picture, const DropShadow& shadow, const CZR_DoubleRect& area,
                    const std::function<void(CZR_DrawContext&)>& draw);
