/*
 * Reduces a picture to a palette and an index for each pixel, which Paint turns back into a
 * picture of 24 bits. ZR_QuantizeImage may blur first, makes the palette from a thinned-out
 * sample, sorts it, and then maps all pixels, not just the sample. Only pixels with alpha 255 get
 * a colour; the others get kNone. When cancelled, the steps stop early and the map comes back
 * empty.
 */
#include "raster/filters/Quantize.h"

#include <algorithm>
#include <array>

#include "core/threads/Job.h"
#include "core/threads/Parallel.h"
#include "raster/filters/ColorCubes.h"

namespace {

constexpr int kMostColors = 256;

bool IsCancelled(const CZR_VyrnProgress* progress) { return progress && progress->IsCancelled(); }

// Blurs the opaque pixels, except in the two outermost rows and columns. The hidden colours of transparent pixels must
// not mix with theirs.
CZR_Image Smoothed(const CZR_Image& image, const CZR_VyrnProgress* progress) {
  // A bell: the pixel itself counts most.
  static constexpr int kWeights[5][5] = {
      {2, 4, 5, 4, 2}, {4, 9, 12, 9, 4}, {5, 12, 15, 12, 5}, {4, 9, 12, 9, 4}, {2, 4, 5, 4, 2}};
  CZR_Image result = image;
  if (image.GetWidth() < 5 || image.GetHeight() < 5) return result;
  ZR_RunInParallel(static_cast<std::size_t>(image.GetHeight() - 4), [&](std::size_t top) {
    // Skips the rows not yet begun; ZR_QuantizeImage then drops the half-blurred picture.
    if (IsCancelled(progress)) return;
    for (long left = 0; left < image.GetWidth() - 4; ++left) {
      std::uint8_t* const to = result.GetPixelAddress(left + 2, static_cast<long>(top) + 2);
      if (to[3] != 255) continue;
      std::array<int, 3> sums{};
      int weights = 0;
      for (long y = 0; y < 5; ++y) {
        const std::uint8_t* const from = image.GetPixelAddress(left, static_cast<long>(top) + y);
        for (int x = 0; x < 5; ++x) {
          const int weight = from[4 * x + 3] == 255 ? kWeights[y][x] : 0;
          weights += weight;
          for (int i = 0; i < 3; ++i) sums[i] += weight * from[4 * x + i];
        }
      }
      // The middle pixel is opaque and weighs 15, so the divisor is never 0; with all 25 opaque it
      // is 159. Only three values are written, so alpha stays.
      std::ranges::transform(sums, to, [weights](int sum) { return static_cast<std::uint8_t>(sum / weights); });
    }
  });
  return result;
}

// Keeps the opaque pixels, but only a few of those where colours meet: such mixtures would push rare colours out of the
// palette. Thin lines consist of nothing else, so some stay.
CZR_Image WithFewSoftEdges(const CZR_Image& image) {
  constexpr int kSteep = 24;  // of 255: a channel that changes by more makes an edge
  constexpr int kFew = 6;     // of so many pixels on edges, one stays
  constexpr long kReach = 2;  // pixels to each side
  Bytes chosen;
  int edges = 0;
  const auto differs = [](const std::uint8_t* a, const std::uint8_t* b) {
    return std::max({std::abs(a[0] - b[0]), std::abs(a[1] - b[1]), std::abs(a[2] - b[2])}) > kSteep;
  };
  const long right = image.GetWidth() - 1, bottom = image.GetHeight() - 1;
  for (long y = 0; y <= bottom; ++y) {
    for (long x = 0; x <= right; ++x) {
      const std::uint8_t* const pixel = image.GetPixelAddress(x, y);
      if (pixel[3] != 255) continue;
      // Compares the pixels two to each side, not the direct neighbours, so a change spread over
      // several pixels still counts. A hard step between columns 9 and 10 makes edges of columns 8
      // to 11.
      const bool isEdge = differs(image.GetPixelAddress(std::max(x - kReach, 0L), y),
                                  image.GetPixelAddress(std::min(x + kReach, right), y)) ||
                          differs(image.GetPixelAddress(x, std::max(y - kReach, 0L)),
                                  image.GetPixelAddress(x, std::min(y + kReach, bottom)));
      // Only edge pixels are counted: the sixth, the twelfth and so on stay, so fewer than six
      // leave none.
      if (!isEdge || ++edges % kFew == 0) chosen.insert(chosen.end(), pixel, pixel + 4);
    }
  }
  // One row is enough, since the palette depends on colours and their counts, not on where they
  // lie. When nothing was chosen, as in a fully transparent picture, the whole image is used,
  // because PrunedTree needs at least one pixel.
  CZR_Image few(std::ssize(chosen) / 4, 1, 32);
  if (few.IsEmpty()) return image;
  std::ranges::copy(chosen, few.GetPixelAddress(0, 0));
  return few;
}

std::int16_t FindNearest(const std::vector<ZR_RGBA>& palette, const std::uint8_t* pixel) {
  const auto distance = [pixel](const ZR_RGBA& entry) {
    const int red = entry.red - pixel[0], green = entry.green - pixel[1], blue = entry.blue - pixel[2];
    return red * red + green * green + blue * blue;
  };
  // The first of equally near entries wins, so ties go to the lower index.
  return static_cast<std::int16_t>(std::ranges::min_element(palette, {}, distance) - palette.begin());
}

CZR_PaletteIndexMap MapToPalette(const CZR_Image& image, std::vector<ZR_RGBA> palette,
                                 const CZR_VyrnProgress* progress = nullptr) {
  CZR_PaletteIndexMap map{std::move(palette), std::vector<std::int16_t>(image.GetPixels().size() / 4)};
  const auto width = static_cast<std::size_t>(image.GetWidth());
  ZR_RunInParallel(static_cast<std::size_t>(image.GetHeight()), [&](std::size_t y) {
    if (IsCancelled(progress)) return;
    for (std::size_t i = y * width; i < (y + 1) * width; ++i) {
      const std::uint8_t* const pixel = &image.GetPixels()[4 * i];
      map.indices[i] = pixel[3] == 255 ? FindNearest(map.palette, pixel) : map.kNone;
    }
  });
  // Skipped rows still hold index 0, which looks like a real colour, so a partly filled map must
  // not get out.
  if (IsCancelled(progress)) return {};
  return map;
}

CZR_Image Paint(const CZR_Image& original, const CZR_PaletteIndexMap& map) {
  CZR_Image result(original.GetWidth(), original.GetHeight(), 24);
  if (result.IsEmpty()) return result;
  result.m_nDpiX = original.m_nDpiX;
  result.m_nDpiY = original.m_nDpiY;
  result.SetPalette(map.palette);
  // Pixels of 24 bits hold no alpha, so transparent ones are painted in a colour chosen to differ
  // from the palette's.
  const ZR_RGBA free = ZR_FindFreeColor(map.palette);
  std::uint8_t* to = result.GetPixelAddress(0, 0);
  for (const std::int16_t index : map.indices) {
    if (index == map.kNone) result.SetHasAlpha(true);
    const ZR_RGBA& color = index == map.kNone ? free : map.palette[static_cast<std::size_t>(index)];
    for (const std::uint8_t value : {color.red, color.green, color.blue}) *to++ = value;
  }
  return result;
}

}  // namespace

CZR_PaletteIndexMap ZR_QuantizeImage(const CZR_Image& image, int colors, bool blur, const CZR_VyrnProgress* progress) {
  CZR_Image pixels = image;
  pixels.AddAlpha();
  if (pixels.IsEmpty()) return {};
  if (blur) pixels = Smoothed(pixels, progress);
  if (IsCancelled(progress)) return {};
  std::vector<ZR_RGBA> palette =
      ZR_PruneToPalette(WithFewSoftEdges(pixels), std::clamp(colors, 1, kMostColors), progress);
  // From dark to light. This must come before the mapping, as the indices are places in this
  // order.
  std::ranges::stable_sort(palette, {}, [](const ZR_RGBA& color) { return color.red + color.green + color.blue; });
  return MapToPalette(pixels, std::move(palette), progress);
}

CZR_Image ZR_Quantize(const CZR_Image& image, int colors) {
  return Paint(image, ZR_QuantizeImage(image, colors, true));
}

// Neither blurs nor thins out edges, and cannot be cancelled. The palette stays in the order in
// which the tree gives it.
CZR_Image ZR_QuantizeSimple(const CZR_Image& image, int colors) {
  CZR_Image pixels = image;
  pixels.AddAlpha();
  if (pixels.IsEmpty()) return {};
  pixels.SetAlphaAll(1);
  return Paint(image, MapToPalette(pixels, ZR_MergeToPalette(pixels, std::clamp(colors, 1, kMostColors))));
}

ZR_RGBA ZR_FindFreeColor(std::span<const ZR_RGBA> palette) {
  const auto lowestFree = [&](std::uint8_t ZR_RGBA::*channel) -> std::uint8_t {
    // A value is free when no entry has it in this channel: reds of 0, 1 and 5 give 2. One such
    // channel is enough to set the result apart from all entries. When 0 to 254 are all taken, the
    // channel gets 0.
    for (std::uint8_t value = 0; value < 255; ++value)
      if (std::ranges::find(palette, value, channel) == palette.end()) return value;
    return 0;
  };
  return {lowestFree(&ZR_RGBA::red), lowestFree(&ZR_RGBA::green), lowestFree(&ZR_RGBA::blue), 0};
}
