#include "canvas/render/OverlayPicture.h"

#include <cairo.h>

void OverlayPicture::Draw(CZR_DrawContext& view, const MatGeometry& geometry, const Add& add) {
  double scale = 1, unused = 1;
  cairo_surface_get_device_scale(cairo_get_target(view.GetCairo()), &scale, &unused);
  const bool isBlank = !m_pixels.HasSurface() || geometry != m_geometry || scale != m_scale;
  if (isBlank) {
    Clear();
    m_pixels.CreateSurface(geometry.GetVisible().Width(), geometry.GetVisible().Height(), SurfaceKind::Argb, scale);
    m_geometry = geometry;
    m_scale = scale;
  }
  m_pixels.Save();
  add(m_pixels, isBlank);
  m_pixels.Restore();
  view.Save();
  m_pixels.DrawTo(view, 0, 0);
  view.Restore();
}
