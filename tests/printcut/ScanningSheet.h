// A photograph of KOV's scanning sheet, with a red cross on it.
#pragma once

#include "draw/DrawContext.h"
#include "draw/Image.h"

inline constexpr Point kTestCross{120, 200};  // millimetres on the mat

struct ScanningSheet {
  long rows = 1200;
  bool hasCorners = true;
  int topMarks = 4;

  // Drawn in the frame that its outer marks span: 307 by 372 mm.
  CZR_Image Photograph() const {
    constexpr Point kMatCorner{2, 48.5};  // where the mat's corner lies in it
    CZR_DrawContext context;
    context.CreateSurface(rows * 4 / 3, rows, SurfaceKind::Rgb);
    context.FillAll(0x303030u);
    const double scale = double(rows) / 480;
    context.Scale(scale, scale);
    context.Translate(166, 54);
    context.FillRect({-12, -12, 319, 384}, 0xFFFFFFu);
    const auto mark = [&](double x, double y) { context.FillRect({x - 3, y - 3, x + 3, y + 3}, 0u); };
    for (const double x : {0., 153.5, 307.}) mark(x, 0), mark(x, 372);
    if (topMarks == 4) mark(60, 0);
    mark(0, 186), mark(307, 186);
    context.Translate(kMatCorner.x, kMatCorner.y);
    for (const double x : {10, 293}) {
      for (const double y : {10, 293}) {
        const double right = x < 100 ? 1 : -1, down = y < 100 ? 1 : -1;
        context.MoveTo(x + 10 * right, y), context.LineTo(x, y), context.LineTo(x, y + 10 * down);
      }
    }
    context.SetLineWidth(0.7);
    context.SetColor(hasCorners ? 0u : 0xFFFFFFu);
    context.Stroke();
    const auto [x, y] = kTestCross;
    context.FillRect({x - 8, y - 1, x + 8, y + 1}, 0x0000FFu);
    context.FillRect({x - 1, y - 8, x + 1, y + 8}, 0x0000FFu);
    return context.CreateImage();
  }
};
