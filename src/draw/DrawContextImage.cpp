// Pixels, in and out.
#include <cairo.h>

#include <algorithm>
#include <bit>
#include <cmath>

#include "draw/DrawContext.h"
#include "draw/Icon.h"
#include "draw/Image.h"

namespace {
static_assert(std::endian::native == std::endian::little, "cairo's pixels are words: alpha, red, green, blue");

void PutRow(const std::uint8_t* from, long count, int bitsPerPixel, std::uint8_t* to) {
  for (; count > 0; --count, from += bitsPerPixel / 8, to += 4) {
    const bool isGrey = bitsPerPixel == 8;
    to[0] = from[isGrey ? 0 : 2];
    to[1] = from[isGrey ? 0 : 1];
    to[2] = from[0];
    to[3] = bitsPerPixel == 32 ? from[3] : 255;
  }
}
// How many pixels a rectangle is wide and high, whichever way it is turned.
CZR_Point<long> PixelSizeOf(cairo_t* cairo, const CZR_DoubleRect& rect) {
  double scale = 1, unused = 1;
  cairo_surface_get_device_scale(cairo_get_target(cairo), &scale, &unused);
  const auto length = [&](double x, double y) {
    cairo_user_to_device_distance(cairo, &x, &y);
    return std::lround(std::clamp(std::hypot(x, y) * scale, 1.0, 4096.0));
  };
  return {length(rect.Width(), 0), length(0, rect.Height())};
}
}  // namespace

double CZR_DrawContext::GetDeviceScale() const {
  double scale = 1, unused = 1;
  cairo_surface_get_device_scale(cairo_get_target(GetCairo()), &scale, &unused);
  return scale;
}

void CZR_DrawContext::PutImage(const CZR_Image& image, long x, long y, bool bottomUp) {
  if (image.GetBitsPerPixel() == 32 && !image.IsPremultiplied()) {
    CZR_Image premultiplied = image;
    premultiplied.Premultiply();
    return PutImage(premultiplied, x, y, bottomUp);
  }
  if (!GetPixelData() || m_kind == SurfaceKind::Mask || image.IsEmpty()) return;
  Flush();
  const long left = std::max(0L, -x), top = std::max(0L, -y);
  const long columns = std::min(image.GetWidth(), GetPixelWidth() - x) - left;
  const long end = std::min(image.GetHeight(), GetPixelHeight() - y);
  for (long row = top; row < end && columns > 0; ++row)
    PutRow(image.GetPixelAddress(left, bottomUp ? image.GetHeight() - 1 - row : row), columns, image.GetBitsPerPixel(),
           GetPixelData() + (y + row) * GetStride() + (x + left) * 4);
  MarkDirty();
}

void CZR_DrawContext::DrawImage(const CZR_Image& image, const CZR_DoubleRect& rect) {
  if (image.IsEmpty() || rect.Width() <= 0 || rect.Height() <= 0) return;
  const CZR_Point<long> size = PixelSizeOf(GetCairo(), rect);
  if (image.GetWidth() > 2 * size.x && image.GetHeight() > 2 * size.y) {  // cairo would take several times longer
    if (image.GetBitsPerPixel() != 32 || image.IsPremultiplied())
      return DrawImage(image.ResizedCopy(size.x, size.y, false), rect);
    CZR_Image premultiplied = image;  // or what is transparent would shine through
    premultiplied.Premultiply();
    return DrawImage(premultiplied, rect);
  }
  CZR_DrawContext pixels;
  if (!pixels.CreateSurface(image.GetWidth(), image.GetHeight(), SurfaceKind::Argb)) return;
  pixels.PutImage(image, 0, 0);
  Save();
  Translate(rect.left, rect.top);
  Scale(rect.Width() / static_cast<double>(image.GetWidth()), rect.Height() / static_cast<double>(image.GetHeight()));
  AddRectangle(image.GetRect());
  Clip();
  cairo_set_source_surface(GetCairo(), cairo_get_target(pixels.GetCairo()), 0, 0);
  cairo_pattern_set_extend(cairo_get_source(GetCairo()), CAIRO_EXTEND_PAD);  // or its edges fade when it grows
  cairo_paint(GetCairo());
  Restore();
}

void CZR_DrawContext::DrawIcon(const CZR_Icon& icon, const CZR_DoubleRect& rect) {
  const CZR_Point<long> size = PixelSizeOf(GetCairo(), rect);
  DrawImage(icon.GetImage(size.x, size.y), rect);
}

void CZR_DrawContext::CopyToImage(CZR_Image& image) const {
  const bool isMask = m_kind == SurfaceKind::Mask;
  if (!image.Create(GetPixelWidth(), GetPixelHeight(), isMask ? 8 : 32)) return;
  Flush();
  for (long y = 0; y < image.GetHeight(); ++y) {
    const std::uint8_t* from = GetPixelData() + y * GetStride();
    std::uint8_t* to = image.GetPixelAddress(0, y);
    if (isMask) {
      std::copy_n(from, image.GetWidth(), to);
      continue;
    }
    for (long x = 0; x < image.GetWidth(); ++x, from += 4, to += 4) {  // cairo's pixels begin with blue
      to[0] = from[2];
      to[1] = from[1];
      to[2] = from[0];
      to[3] = m_kind == SurfaceKind::Argb ? from[3] : 255;
    }
  }
  image.MarkPremultiplied();
}

CZR_Image CZR_DrawContext::CreateImage() const {
  CZR_Image image;
  CopyToImage(image);
  image.Unpremultiply();
  image.m_nDpiX = static_cast<long>(m_resolution.x);
  image.m_nDpiY = static_cast<long>(m_resolution.y);
  return image;
}

void CZR_DrawContext::SetResolution(double x, double y) { m_resolution = {x, y}; }

bool CZR_DrawContext::SavePng(const CZR_Path& path) const {
  const std::optional<Bytes> png = CreateImage().EncodePng();
  return png && path.WriteWholeFile({reinterpret_cast<const char*>(png->data()), png->size()});
}

CZR_Image CZR_DrawContext::CreateScaledImage(long width, long height) const {
  CZR_Image image;
  CopyToImage(image);
  const long oldWidth = image.GetWidth(), oldHeight = image.GetHeight();
  if (image.IsEmpty() || width < 1 || height < 1) return {};
  if (width != oldWidth) {
    const long fitted = oldHeight * width / oldWidth;
    if (fitted > height) width = oldWidth * height / oldHeight;
    image.Resize(std::max(width, 1L), std::clamp(fitted, 1L, height), false);
    for (int i = 0; i < 3; ++i) image.Sharpen();
  }
  return image;
}

bool CZR_DrawContext::SaveScaledPng(const CZR_Path& path, long width, long height) const {
  return CreateScaledImage(width, height).SavePng(path);
}
