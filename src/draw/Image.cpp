// Pixels, turned, masked and blended.
#include "draw/Image.h"

#include <algorithm>
#include <new>

#include "core/LargePages.h"

namespace {
constexpr long kMostBytes = 1L << 32;

std::uint8_t Scaled(std::uint8_t color, std::uint8_t alpha) { return static_cast<std::uint8_t>(color * alpha / 255.0); }

// Rounded up, as Scaled rounds down: there and back again changes nothing more.
std::uint8_t Unscaled(std::uint8_t color, std::uint8_t alpha) {
  return static_cast<std::uint8_t>(std::min(255, (color * 255 + alpha - 1) / alpha));
}
}  // namespace

bool CZR_Image::Create(long width, long height, int bitsPerPixel) {
  m_pixels = {};
  m_width = m_height = 0;
  m_bitsPerPixel = bitsPerPixel;
  m_isPremultiplied = false;
  const bool isDepth = bitsPerPixel == 8 || bitsPerPixel == 24 || bitsPerPixel == 32;
  if (!isDepth || width <= 0 || height <= 0 || width > kMostBytes / height / (bitsPerPixel / 8)) return false;
  try {
    const auto bytes = static_cast<std::size_t>(width * height * (bitsPerPixel / 8));
    m_pixels.reserve(bytes);
    ZR_UseLargePages(m_pixels.data(), bytes);
    m_pixels.resize(bytes);
  } catch (const std::bad_alloc&) {
    return false;
  }
  m_width = width;
  m_height = height;
  return true;
}

void CZR_Image::FreePixels() {
  m_pixels = {};
  m_palette = {};
  m_width = m_height = 0;
}

std::optional<unsigned> CZR_Image::GetPixel(long x, long y) const {
  if (x < 0 || y < 0 || x >= m_width || y >= m_height) return std::nullopt;
  const std::uint8_t* pixel = GetPixelAddress(x, y);
  if (m_bitsPerPixel == 8) return ZR_RGBA(pixel[0], pixel[0], pixel[0], 255).ToPacked();
  return ZR_RGBA(pixel[0], pixel[1], pixel[2], 255).ToPacked();
}

std::uint8_t CZR_Image::GetAlphaAt(long x, long y) const {
  if (m_bitsPerPixel != 32 || x < 0 || y < 0 || x >= m_width || y >= m_height) return 0;
  return GetPixelAddress(x, y)[3];
}

void CZR_Image::FillPacked(unsigned packed) {
  if (m_bitsPerPixel < 24) return;
  const std::uint8_t pixel[] = {std::uint8_t(packed), std::uint8_t(packed >> 8), std::uint8_t(packed >> 16), 255};
  for (std::size_t i = 0; i < m_pixels.size(); i += static_cast<std::size_t>(GetBytesPerPixel()))
    std::copy_n(pixel, GetBytesPerPixel(), &m_pixels[i]);
}

void CZR_Image::SetAlphaAll(double level) {
  if (m_bitsPerPixel != 32) return;
  Unpremultiply();
  const auto alpha = static_cast<std::uint8_t>(std::clamp(level, 0.0, 1.0) * 255);
  for (std::size_t i = 3; i < m_pixels.size(); i += 4) m_pixels[i] = alpha;
}

void CZR_Image::AddAlpha() {
  if (IsEmpty() || m_bitsPerPixel == 32) return;
  CZR_Image wide(m_width, m_height, 32);
  const bool isGrey = m_bitsPerPixel == 8;
  const std::uint8_t* from = m_pixels.data();
  for (std::size_t i = 0; i < wide.m_pixels.size(); i += 4, from += GetBytesPerPixel()) {
    std::uint8_t* to = &wide.m_pixels[i];
    for (int channel = 0; channel < 3; ++channel) to[channel] = from[isGrey ? 0 : channel];
    to[3] = 255;
  }
  m_pixels = std::move(wide.m_pixels);
  m_bitsPerPixel = 32;
}

void CZR_Image::Premultiply() {
  if (m_bitsPerPixel != 32 || m_isPremultiplied) return;
  m_isPremultiplied = true;
  for (std::size_t i = 0; i < m_pixels.size(); i += 4)
    if (const std::uint8_t alpha = m_pixels[i + 3]; alpha != 255)
      for (std::size_t channel = i; channel < i + 3; ++channel) m_pixels[channel] = Scaled(m_pixels[channel], alpha);
}

void CZR_Image::Unpremultiply() {
  if (!m_isPremultiplied) return;
  m_isPremultiplied = false;
  for (std::size_t i = 0; i < m_pixels.size(); i += 4)
    if (const std::uint8_t alpha = m_pixels[i + 3]; alpha != 0 && alpha != 255)
      for (std::size_t channel = i; channel < i + 3; ++channel) m_pixels[channel] = Unscaled(m_pixels[channel], alpha);
}

// Makes a picture of the new size, in which each pixel lies where the map says.
void CZR_Image::MapPixels(long width, long height, auto map) {
  Bytes moved(m_pixels.size());
  const long bytes = GetBytesPerPixel();
  const std::uint8_t* from = m_pixels.data();
  for (long y = 0; y < m_height; ++y)
    for (long x = 0; x < m_width; ++x, from += bytes) {
      const CZR_Point<long> to = map(x, y);
      std::copy_n(from, bytes, &moved[static_cast<std::size_t>((to.x + to.y * width) * bytes)]);
    }
  m_pixels = std::move(moved);
  m_width = width;
  m_height = height;
}

void CZR_Image::FlipVertical() {
  MapPixels(m_width, m_height, [this](long x, long y) { return CZR_Point<long>{x, m_height - 1 - y}; });
}

void CZR_Image::FlipHorizontal() {
  MapPixels(m_width, m_height, [this](long x, long y) { return CZR_Point<long>{m_width - 1 - x, y}; });
}

void CZR_Image::Rotate(int degrees) {
  if (m_bitsPerPixel < 24) return;
  const long width = m_width, height = m_height;
  if (degrees == 90 || degrees == -270)
    MapPixels(height, width, [=](long x, long y) { return CZR_Point<long>{height - 1 - y, x}; });
  if (degrees == 270 || degrees == -90)
    MapPixels(height, width, [=](long x, long y) { return CZR_Point<long>{y, width - 1 - x}; });
  if (degrees == 180 || degrees == -180)
    MapPixels(width, height, [=](long x, long y) { return CZR_Point<long>{width - 1 - x, height - 1 - y}; });
}

CZR_Image CZR_Image::ExtractAlphaMask(int bitsPerPixel, const CZR_Rect* rect, int threshold) const {
  const CZR_Rect wanted = rect ? *rect : GetRect();
  CZR_Image mask(wanted.Width(), wanted.Height(), bitsPerPixel);
  if (mask.IsEmpty() || m_bitsPerPixel != 32) return mask;
  const long right = std::min(wanted.right, m_width), bottom = std::min(wanted.bottom, m_height);
  for (long y = std::max(wanted.top, 0L); y < bottom; ++y)
    for (long x = std::max(wanted.left, 0L); x < right; ++x) {
      const int value = 255 - GetPixelAddress(x, y)[3];
      std::fill_n(mask.GetPixelAddress(x - wanted.left, y - wanted.top), mask.GetBytesPerPixel(),
                  static_cast<std::uint8_t>(value > threshold ? 255 : value));
    }
  return mask;
}

void CZR_Image::DrawImageInRect(const CZR_Image& source, const CZR_Rect& rect, double opacity) {
  if (source.m_bitsPerPixel < 24 || m_bitsPerPixel < 24) return;
  if (source.m_width != rect.Width() || source.m_height != rect.Height()) {
    const CZR_Image resized = source.ResizedCopy(rect.Width(), rect.Height(), false);
    if (!resized.IsEmpty()) DrawImageInRect(resized, rect, opacity);
    return;
  }
  for (long y = std::max(rect.top, 0L); y < std::min(rect.bottom, m_height); ++y)
    for (long x = std::max(rect.left, 0L); x < std::min(rect.right, m_width); ++x) {
      const std::uint8_t* from = source.GetPixelAddress(x - rect.left, y - rect.top);
      const int alpha = source.m_bitsPerPixel == 32 ? from[3] : 255;
      const int weight = static_cast<int>(alpha * std::clamp(opacity, 0.0, 1.0));
      // A premultiplied colour has been weakened by alpha already: only the opacity is left to do.
      const int sourceWeight = source.m_isPremultiplied && alpha > 0 ? weight * 255 / alpha : weight;
      std::uint8_t* to = GetPixelAddress(x, y);
      for (int channel = 0; channel < 3; ++channel)
        to[channel] = static_cast<std::uint8_t>(
            std::min(255, (to[channel] * (255 - weight) + from[channel] * sourceWeight) / 255));
    }
}

void CZR_Image::CopyInto(CZR_Image& target, long x, long y) const {
  if (m_bitsPerPixel < 24 || target.m_bitsPerPixel < 24) return;
  const long right = std::min(m_width, target.m_width - x), bottom = std::min(m_height, target.m_height - y);
  for (long row = std::max(0L, -y); row < bottom; ++row)
    for (long column = std::max(0L, -x); column < right; ++column)
      std::copy_n(GetPixelAddress(column, row), 3, target.GetPixelAddress(x + column, y + row));
}
