// Pictures to trace, and objects as pixels again.
#pragma once

#include <cmath>

#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "geometry/Lines.h"
#include "trace/TraceSource.h"

inline constexpr unsigned kWhite = 0xFFFFFFFF, kBlack = 0xFF000000, kRed = 0xFF2020E0, kGreen = 0xFF30C030,
                          kYellow = 0xFF20E0F0, kClear = 0;

// colorAt gives 0xAABBGGRR for the middle of a pixel.
inline CZR_Image PictureOf(long width, long height, auto colorAt) {
  CZR_Image image(width, height, 32);
  for (long y = 0; y < height; ++y)
    for (long x = 0; x < width; ++x) {
      const unsigned color = colorAt(Point{x + 0.5, y + 0.5});
      for (int i = 0; i < 4; ++i) image.GetPixelAddress(x, y)[i] = color >> 8 * i;
      if (color >> 24 != 255) image.SetHasAlpha(true);
    }
  return image;
}

// 300 x 200 pixels: a black ring and a red disc above a green bar and a yellow disc.
inline CZR_Image Logo(unsigned paper = kWhite) {
  return PictureOf(300, 200, [paper](Point at) {
    const double fromRing = ZR_Distance(at, {70, 70});
    if (fromRing < 50 && fromRing > 20) return kBlack;
    if (ZR_Distance(at, {220, 70}) < 50) return kRed;
    if (ZR_Distance(at, {250, 160}) < 30) return kYellow;
    return CZR_DoubleRect{20, 140, 200, 180}.Contains(at) ? kGreen : paper;
  });
}

inline CZR_Path SavedAs(std::string_view name, CZR_Image image, long dpi = 96) {
  image.m_nDpiX = image.m_nDpiY = dpi;
  const CZR_Path file = CZR_Path().SetInTemporaryFolder(name);
  file.WriteWholeFile(ZR_AsText(*image.EncodePng()));
  return file;
}

// Filled, a pixel a unit, on nothing.
inline CZR_Image Rendered(const CZR_VyrnObject& object, long width, long height) {
  CZR_DrawContext context;
  context.CreateSurface(width, height, SurfaceKind::Argb);
  object.Draw(context, DrawFlags::Fill | DrawFlags::Members, {});
  return context.CreateImage();
}

// The farthest that a side lies from where it should.
inline double Misplacement(const CZR_DoubleRect& box, const CZR_DoubleRect& wanted) {
  return std::max({std::abs(box.left - wanted.left), std::abs(box.top - wanted.top), std::abs(box.right - wanted.right),
                   std::abs(box.bottom - wanted.bottom)});
}
