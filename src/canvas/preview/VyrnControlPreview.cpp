#include "canvas/preview/VyrnControlPreview.h"

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "draw/DrawContext.h"

void CZR_VyrnControlPreview::PaintBackground(CZR_DrawContext& context, const CZR_Rect& dirty) const {
  ZR_DrawSquaredPaper(context, dirty, 0xEEEEEE, 0xAAAAAA);
}
