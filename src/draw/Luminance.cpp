/*
 * Turns what was painted into cairo's current group into a mask, by putting each pixel's
 * brightness into its alpha and clearing its colours before the group is popped.
 */
#include "draw/Luminance.h"

#include <cairo.h>

#include <cstdint>
#include <span>

bool ZR_HasPixels(CZR_DrawContext& context) {
  return cairo_surface_get_type(cairo_get_target(context.GetCairo())) == CAIRO_SURFACE_TYPE_IMAGE;
}

// The colours are multiplied by their alpha already.
DrawPattern ZR_PopGroupAsLuminance(CZR_DrawContext& context) {
  cairo_surface_t* const group = cairo_get_group_target(context.GetCairo());
  cairo_surface_flush(group);
  if (unsigned char* const data = cairo_image_surface_get_data(group)) {
    const long bytes = long{cairo_image_surface_get_stride(group)} * cairo_image_surface_get_height(group);
    // The weights add up to 256, so white stays 255, while pure red gives 255 * 54 >> 8 = 53.
    for (std::uint32_t& pixel : std::span(reinterpret_cast<std::uint32_t*>(data), static_cast<std::size_t>(bytes / 4)))
      pixel = (54 * (pixel >> 16 & 255) + 183 * (pixel >> 8 & 255) + 19 * (pixel & 255)) >> 8 << 24;
    cairo_surface_mark_dirty(group);
  }
  return context.PopGroup();
}
