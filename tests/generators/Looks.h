// How objects look.
#pragma once

#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"

// On white.
inline CZR_Image Shot(const CZR_VyrnObject& object, const CZR_DoubleRect& area, double zoom = 1) {
  CZR_DrawContext context;
  context.CreateSurface(std::lround(area.Width() * zoom), std::lround(area.Height() * zoom), SurfaceKind::Argb);
  context.FillAll(0xFFFFFF);
  context.Scale(zoom, zoom);
  context.SetScale(zoom);
  context.Translate(-area.left, -area.top);
  ZR_DrawTree(object, context, DrawFlags::Fill | DrawFlags::Stroke | DrawFlags::Members);
  return context.CreateImage();
}

inline unsigned ColorAt(const CZR_Image& image, double x, double y) {
  return *image.GetPixel(long(x), long(y)) & 0xFFFFFF;
}
