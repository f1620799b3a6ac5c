#include "output/DropShadow.h"

#include <cairo.h>

#include <cmath>

#include "draw/DrawContext.h"
#include "raster/filters/Blur.h"

bool ZR_PaintShadow(CZR_DrawContext& picture, const DropShadow& shadow, const CZR_DoubleRect& area,
                    const std::function<void(CZR_DrawContext&)>& draw) {
  constexpr double kWidest = 1000;
  const double deviation = shadow.blur > 0 ? std::min(shadow.blur, kWidest) : 0;
  const double radius = std::round(std::sqrt(6 * deviation * deviation + 1) - 1), reach = radius + 1;  // of a triangle
  const CZR_DoubleRect all = picture.GetRect();
  const double left = std::floor(std::max(area.left, 0.0) - reach), right = std::min(area.right, all.right) + reach;
  const double top = std::floor(std::max(area.top, 0.0) - reach), bottom = std::min(area.bottom, all.bottom) + reach;
  if (!(left < right && top < bottom)) return true;
  CZR_DrawContext mask;
  if (!mask.CreateSurface(static_cast<long>(right - left) + 1, static_cast<long>(bottom - top) + 1, SurfaceKind::Mask))
    return false;
  mask.Translate(-left, -top);
  draw(mask);
  mask.Flush();
  std::uint8_t* const pixels = mask.GetPixelData();
  if (shadow.opacity < 1)  // then whatever is painted at all casts the same shadow
    std::replace_if(
        pixels, pixels + mask.GetPixelHeight() * mask.GetStride(), [](std::uint8_t alpha) { return alpha != 0; }, 255);
  const CZR_Image image = ZR_GaussianBlur(mask.CreateImage(), radius);
  for (long y = 0; y < image.GetHeight(); ++y)
    std::copy_n(image.GetPixelAddress(0, y), image.GetWidth(), pixels + y * mask.GetStride());
  mask.MarkDirty();
  picture.SetColorAlpha(shadow.color, shadow.opacity);
  cairo_mask_surface(picture.GetCairo(), cairo_get_target(mask.GetCairo()), left, top);
  return true;
}
