#include "document/VyrnPageThumbnail.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"

void CZR_VyrnPageThumbnail::Draw(const CZR_VyrnDocument& document, std::size_t page, CZR_DrawContext& context) const {
  Draw(document.GetPage(page) ? &document.GetPage(page)->GetRoot() : nullptr, context);
}

void CZR_VyrnPageThumbnail::Draw(const CZR_VyrnObject* design, CZR_DrawContext& context) const {
  const long width = context.GetPixelWidth(), height = context.GetPixelHeight();
  context.FillAll(hasFrame ? frameColor : background);
  context.FillRect({1, 1, double(width - 1), double(height - 1)}, background);
  const long inset = margin + (hasFrame ? 0 : 4);
  if (!design || std::min(width, height) <= 2 * inset) return;
  const CZR_Color* const color = objectColor ? &*objectColor : nullptr;
  DrawFlags flags = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members;
  if (color) flags |= DrawFlags::CallerFill | DrawFlags::CallerStroke | DrawFlags::Hairline;
  // isOnMat: lines are at least a pixel wide, since in so small a picture most would not be seen.
  ZR_DrawFitted(*design, context, {inset, inset, width - inset, height - inset}, flags,
                {.fill = color, .stroke = color, .isOnMat = !color});
}
