// Resampling with a tent filter, and sharpening what has become small.
#include <algorithm>
#include <array>
#include <cmath>

#include "draw/Image.h"

namespace {
struct Taps {
  long first = 0;
  std::vector<double> weights{};
};

// The old pixels from which each new pixel along a side is computed: those within the reach, the nearer the heavier.
std::vector<Taps> MakeTaps(long newCount, long oldCount) {
  const double scale = static_cast<double>(newCount) / static_cast<double>(oldCount);
  const double reach = scale < 1 ? 1 / scale : 1, steepness = std::min(scale, 1.0);  // the reach in old pixels
  std::vector<Taps> all(static_cast<std::size_t>(newCount));
  for (long i = 0; i < newCount; ++i) {
    // From the first pixel, not from its middle: resized pictures have always lain so.
    const double center = static_cast<double>(i) / scale;
    const long first = std::max(0L, static_cast<long>(std::floor(center - reach)));
    const long last = std::min(oldCount - 1, static_cast<long>(std::ceil(center + reach)));
    Taps& taps = all[static_cast<std::size_t>(i)];
    taps.first = first;
    double sum = 0;
    for (long k = first; k <= last; ++k) {
      taps.weights.push_back(steepness * std::max(0.0, 1 - std::abs((center - static_cast<double>(k)) * steepness)));
      sum += taps.weights.back();
    }
    if (sum > 0)
      for (double& weight : taps.weights) weight /= sum;
  }
  return all;
}

// Makes one new run of values from several old ones, each `apart` bytes after the one before.
template <int kCount>
void Blend(const std::uint8_t* from, long apart, const Taps& taps, std::uint8_t* to) {
  std::array<double, kCount> sums{};
  for (const double weight : taps.weights) {
    for (int i = 0; i < kCount; ++i) sums[static_cast<std::size_t>(i)] += weight * from[i];
    from += apart;
  }
  for (int i = 0; i < kCount; ++i) to[i] = static_cast<std::uint8_t>(sums[static_cast<std::size_t>(i)] + 0.5);
}

template <int kBytes>
void ResizeWidth(const CZR_Image& from, CZR_Image& to) {
  const std::vector<Taps> taps = MakeTaps(to.GetWidth(), from.GetWidth());
  for (long y = 0; y < to.GetHeight(); ++y)
    for (long x = 0; x < to.GetWidth(); ++x) {
      const Taps& here = taps[static_cast<std::size_t>(x)];
      Blend<kBytes>(from.GetPixelAddress(here.first, y), kBytes, here, to.GetPixelAddress(x, y));
    }
}

// Works on whole rows: the sums of a row lie in the cache, and neighbours are worked on together.
void ResizeHeight(const CZR_Image& from, CZR_Image& to) {
  const std::vector<Taps> taps = MakeTaps(to.GetHeight(), from.GetHeight());
  const auto rowBytes = static_cast<std::size_t>(to.GetRowBytes());
  std::vector<double> sums(rowBytes);
  for (long y = 0; y < to.GetHeight(); ++y) {
    std::fill(sums.begin(), sums.end(), 0.5);
    const Taps& here = taps[static_cast<std::size_t>(y)];
    for (std::size_t k = 0; k < here.weights.size(); ++k) {
      const std::uint8_t* row = from.GetPixelAddress(0, here.first + static_cast<long>(k));
      const double weight = here.weights[k];
      for (std::size_t i = 0; i < rowBytes; ++i) sums[i] += weight * row[i];
    }
    std::uint8_t* row = to.GetPixelAddress(0, y);
    for (std::size_t i = 0; i < rowBytes; ++i) row[i] = static_cast<std::uint8_t>(sums[i]);
  }
}

// Strengthens a pixel by what it differs from those around it, which count by a bell. All weights make 1, so that even
// areas stay as they are.
std::vector<double> SharpeningKernel(long width) {
  std::vector<double> kernel;
  double sum = 0;
  for (long y = -(width / 2); y <= width / 2; ++y)
    for (long x = -(width / 2); x <= width / 2; ++x) {
      kernel.push_back(std::exp(-static_cast<double>(x * x + y * y)));
      sum += kernel.back();
    }
  double& center = kernel[kernel.size() / 2];
  const double normal = sum - center - 2 * sum;
  center = -2 * sum;
  for (double& weight : kernel) weight /= normal;
  return kernel;
}
}  // namespace

CZR_Point<long> CZR_Image::FittedSize(long width, long height, bool keepAspect) const {
  if (!keepAspect || IsEmpty()) return {width, height};
  const auto oldWidth = static_cast<double>(m_width), oldHeight = static_cast<double>(m_height);
  const long fitted = static_cast<long>(static_cast<double>(width) * oldHeight / oldWidth);
  if (fitted <= height) return {width, std::max(fitted, 1L)};
  return {std::max(static_cast<long>(static_cast<double>(height) * (oldWidth / oldHeight)), 1L), height};
}

CZR_Image CZR_Image::ResizedCopy(long width, long height, bool keepAspect) const {
  const CZR_Point<long> size = FittedSize(width, height, keepAspect);
  CZR_Image narrowed, resized;
  if (IsEmpty() || !narrowed.Create(size.x, m_height, m_bitsPerPixel)) return resized;
  if (size.x == m_width)
    narrowed.m_pixels = m_pixels;
  else if (m_bitsPerPixel == 8)
    ResizeWidth<1>(*this, narrowed);
  else if (m_bitsPerPixel == 24)
    ResizeWidth<3>(*this, narrowed);
  else
    ResizeWidth<4>(*this, narrowed);
  if (size.y == m_height)
    resized = std::move(narrowed);
  else if (resized.Create(size.x, size.y, m_bitsPerPixel))
    ResizeHeight(narrowed, resized);
  resized.m_isPremultiplied = m_isPremultiplied;
  resized.m_hasAlpha = m_hasAlpha;
  resized.m_nDpiX = m_nDpiX;
  resized.m_nDpiY = m_nDpiY;
  resized.m_palette = m_palette;
  return resized;
}

void CZR_Image::Resize(long width, long height, bool keepAspect) {
  if (IsEmpty() || (width == m_width && height == m_height)) return;
  CZR_Image resized = ResizedCopy(width, height, keepAspect);
  if (!resized.IsEmpty()) *this = std::move(resized);
}

void CZR_Image::Sharpen() {
  const long width = std::min({5L, m_width, m_height});
  if (m_bitsPerPixel < 24 || width % 2 == 0) return;
  const std::vector<double> kernel = SharpeningKernel(width);
  const CZR_Image source = *this;
  for (long y = 0; y < m_height; ++y)
    for (long x = 0; x < m_width; ++x) {
      std::array<double, 3> sums{0.5, 0.5, 0.5};  // for rounding
      for (long k = 0; k < width * width; ++k) {  // beyond its edge, the picture goes on as it ends
        const std::uint8_t* from = source.GetPixelAddress(std::clamp(x + k % width - width / 2, 0L, m_width - 1),
                                                          std::clamp(y + k / width - width / 2, 0L, m_height - 1));
        for (std::size_t i = 0; i < 3; ++i) sums[i] += kernel[static_cast<std::size_t>(k)] * from[i];
      }
      for (std::size_t i = 0; i < 3; ++i)
        GetPixelAddress(x, y)[i] = static_cast<std::uint8_t>(std::clamp(sums[i], 0.0, 255.0));
    }
}
