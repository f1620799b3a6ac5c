// Feedback that would take too long to draw at every paint: a transparent picture of the view, which is only added to.
#pragma once

#include <functional>

#include "canvas/MatGeometry.h"
#include "draw/DrawContext.h"

class OverlayPicture {
 public:
  void Clear() { m_pixels.ReleaseSurface(); }

  // Adds to the picture, in view points. isBlank: the picture was cleared, or the view has moved or grown, so that
  // all has to be drawn again.
  using Add = std::function<void(CZR_DrawContext& context, bool isBlank)>;
  void Draw(CZR_DrawContext& view, const MatGeometry& geometry, const Add& add);

 private:
  CZR_DrawContext m_pixels;
  MatGeometry m_geometry{};
  double m_scale = 1;  // pixels a point
};
