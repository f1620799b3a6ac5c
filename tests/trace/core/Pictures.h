// Bitmaps to trace, and traced paths as pixels again.
#pragma once

#include <cmath>
#include <random>

#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "draw/Image.h"
#include "geometry/VyrnPathList.h"
#include "trace/core/Trace.h"

inline BitPlane PlaneOf(long width, long height, auto isInk) {
  BitPlane plane(width, height);
  plane.AddInk(isInk);
  return plane;
}

// The same seed and size give the same plane, so a failure can be repeated.
inline BitPlane Noise(long width, long height, unsigned seed = 1) {
  std::mt19937 random(seed);
  return PlaneOf(width, height, [&](long, long) { return random() % 2 == 0; });
}

// Ink where a painter covers at least half of a pixel.
inline BitPlane Painted(long width, long height, auto paint) {
  CZR_DrawContext context;
  context.CreateSurface(width, height, SurfaceKind::Mask);
  paint(context);
  // Drawing may still be pending, so it is flushed before the pixels are read. Rows can be padded,
  // which is why the index uses the stride and not the width.
  context.Flush();
  const std::uint8_t* pixels = context.GetPixelData();
  return PlaneOf(width, height,
                 [=, stride = context.GetStride()](long x, long y) { return pixels[y * stride + x] >= 128; });
}

inline void FillPaths(CZR_DrawContext& context, const CZR_VyrnPathList& paths, int rule = 1) {
  context.SetFillRule(rule);
  // All paths are added before the one Fill, so the rule can cut holes where they overlap. Filled
  // singly, a hole would be painted over.
  for (const auto& path : paths.GetPaths()) ZR_AddPath(context, *path);
  context.Fill();
}

// Discs and letters by turns, one in each square of 80 pixels.
inline BitPlane DiscsAndLetters(long width, long height) {
  return Painted(width, height, [&](CZR_DrawContext& context) {
    CZR_FontInfo font;
    font.size = 80;
    context.SelectFont(font);
    int count = 0;
    for (long y = 0; y < height; y += 80)
      for (long x = 0; x < width; x += 80, ++count) {
        if (count % 2 == 0) {
          context.DrawText(std::string(1, "B8&gQ@RS%ae"[count / 2 % 11]), x, y + 62);
          continue;
        }
        // The radius runs from 12 to 36, below the 40 that fit, so a disc never touches its
        // neighbours.
        context.AddCircle(x + 40, y + 40, 12 + count % 25);
        context.Fill();
      }
  });
}
