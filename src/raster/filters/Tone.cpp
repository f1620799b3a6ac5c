/*
 * Reduces pictures to one grey byte a pixel, or shifts their tones. ZR_BlackWhite and ZR_Grayscale
 * go through Reduce, which fills a row of the new picture with plain greys and then lets one
 * Ditherer rewrite it in place. ZR_FindThreshold counts the same Average greys that ZR_BlackWhite
 * uses, so its result fits there as the threshold. Alpha is lost on the way to grey, and
 * ZR_WithAlphaOf can put it back afterwards. ZR_Brightness stands apart: it sends the channels of
 * its own copy through a table.
 */
#include "raster/filters/Tone.h"

#include <algorithm>
#include <cmath>

namespace {

void MapRow(const CZR_Image& image, long y, std::uint8_t* to, auto greyOf) {
  // With one byte a pixel, `apart` is 0, so greyOf gets that byte three times and nothing past the
  // pixel is read.
  const long step = image.GetBytesPerPixel(), apart = step == 1 ? 0 : 1;
  const std::uint8_t* from = image.GetPixelAddress(0, y);
  for (long x = image.GetWidth(); x > 0; --x, from += step)
    *to++ = static_cast<std::uint8_t>(greyOf(from[0], from[apart], from[2 * apart]));
}

CZR_Image MakeGrey(const CZR_Image& image, auto fillRow) {
  CZR_Image greys(image.GetWidth(), image.GetHeight(), 8);
  greys.m_nDpiX = image.m_nDpiX;
  greys.m_nDpiY = image.m_nDpiY;
  for (long y = 0; y < greys.GetHeight(); ++y) fillRow(y, greys.GetPixelAddress(0, y));
  return greys;
}

CZR_Image Reduce(const CZR_Image& image, GreyMethod method, const GreyTable& output, const Dither& dither) {
  // One ditherer serves the whole picture and is told no row number, so the rows must reach it
  // once each, from the top down.
  Ditherer ditherer(dither, output, image.GetWidth());
  return MakeGrey(image, [&](long y, std::uint8_t* row) {
    ZR_GetGreyRow(image, y, method, row);
    ditherer.DitherRow(row);
  });
}

}  // namespace

void ZR_GetGreyRow(const CZR_Image& image, long y, GreyMethod method, std::uint8_t* greys) {
  const auto map = [&](auto greyOf) { MapRow(image, y, greys, greyOf); };
  // A grey picture has equal channels, so Red hands its bytes on unchanged, whatever the method.
  switch (image.GetBitsPerPixel() == 8 ? GreyMethod::Red : method) {
    case GreyMethod::Largest:
      return map([](int r, int g, int b) { return std::max({r, g, b}); });
    case GreyMethod::Smallest:
      return map([](int r, int g, int b) { return std::min({r, g, b}); });
    case GreyMethod::Desaturation:
      return map([](int r, int g, int b) { return (std::max({r, g, b}) + std::min({r, g, b})) / 2; });
    case GreyMethod::Luma:
      // The cast cuts the fraction off: pure green, 149.685, becomes 149.
      return map([](float r, float g, float b) { return static_cast<int>(r * 0.299f + g * 0.587f + b * 0.114f); });
    case GreyMethod::Red:
      return map([](int r, int, int) { return r; });
    case GreyMethod::Green:
      return map([](int, int g, int) { return g; });
    case GreyMethod::Blue:
      return map([](int, int, int b) { return b; });
    default:
      return map([](int r, int g, int b) { return (r + g + b) / 3; });
  }
}

CZR_Image ZR_BlackWhite(const CZR_Image& image, int threshold, const Dither& dither) {
  return Reduce(image, GreyMethod::Average, ZR_ThresholdTable(threshold), dither);
}

// Otsu's method. Between two tones, any threshold would be as good: the middle one leaves soft edges where they are.
int ZR_FindThreshold(const CZR_Image& image) {
  std::array<long, 256> counts{};
  std::vector<std::uint8_t> greys(std::size_t(image.GetWidth()));
  for (long y = 0; y < image.GetHeight(); ++y) {
    ZR_GetGreyRow(image, y, GreyMethod::Average, greys.data());
    for (const std::uint8_t grey : greys) ++counts[grey];
  }
  double count = 0, sum = 0;
  for (int grey = 0; grey < 256; ++grey) {
    count += counts[grey];
    sum += counts[grey] * grey;
  }
  double dark = 0, darkSum = 0, most = 0;
  // Stays 127 if the picture has fewer than two tones, as no threshold then parts it.
  int first = 127, last = 127;
  for (int grey = 0; grey < 255; ++grey) {
    dark += counts[grey];
    darkSum += counts[grey] * grey;
    // One side is still empty, and its mean would be a division by zero.
    if (dark == 0 || dark == count) continue;
    const double apart = darkSum / dark - (sum - darkSum) / (count - dark);
    const double parted = dark * (count - dark) * apart * apart;
    if (parted > most) {
      most = parted;
      first = grey;
    }
    // Greys that no pixel has leave the sums as they were, so `parted` stays exactly equal and
    // `last` moves on. With half the pixels at 50 and half at 200, `first` is 50, `last` 199 and
    // the result 124.
    if (parted == most) last = grey;
  }
  return (first + last) / 2;
}

CZR_Image ZR_Grayscale(const CZR_Image& image, GreyMethod method, int levels, const Dither& dither) {
  return Reduce(image, method, ZR_LevelTable(levels), method == GreyMethod::Average ? dither : Dither{});
}

CZR_Image ZR_ClosestColor(const CZR_Image& image, unsigned packed, int tolerance) {
  // Squares are compared, which saves the root. With a tolerance of 20, a pixel whose blue is off
  // by 100 still turns black (11.4), but not one whose green is (58.7).
  const auto greyOf = [color = ZR_RGBA(packed), most = 1.0 * tolerance * tolerance](int r, int g, int b) {
    const double red = 0.299 * (r - color.red), green = 0.587 * (g - color.green), blue = 0.114 * (b - color.blue);
    return red * red + green * green + blue * blue <= most ? 0 : 255;
  };
  return MakeGrey(image, [&](long y, std::uint8_t* row) { MapRow(image, y, row, greyOf); });
}

// Reads the original at each place of `greys`, which must therefore not be larger.
CZR_Image ZR_WithAlphaOf(const CZR_Image& original, CZR_Image greys) {
  if (original.GetBitsPerPixel() != 32) return greys;
  greys.AddAlpha();
  greys.SetHasAlpha(original.HasAlpha());
  for (long y = 0; y < greys.GetHeight(); ++y)
    for (long x = 0; x < greys.GetWidth(); ++x) greys.GetPixelAddress(x, y)[3] = original.GetPixelAddress(x, y)[3];
  return greys;
}

CZR_Image ZR_Brightness(CZR_Image image, int brightness, int contrast, int pivot) {
  // With brightness 10, contrast 50 and pivot 127, the offset is 12 and the factor 1.5: value 100
  // gives -22.5, floored to -23, and ends as 104.
  const double offset = std::floor(brightness * 0.01 * pivot), factor = (contrast + 100) * 0.01;
  GreyTable table;
  for (int value = 0; value < 256; ++value)
    table[value] =
        static_cast<std::uint8_t>(std::clamp(std::floor((value + offset - pivot) * factor) + pivot, 0.0, 255.0));
  // At most three channels are mapped, so a fourth byte, alpha, is stepped over.
  const long step = image.GetBytesPerPixel(), channels = std::min(step, 3L);
  std::uint8_t* pixel = image.GetPixelAddress(0, 0);
  for (long left = image.GetWidth() * image.GetHeight(); left > 0; --left, pixel += step)
    for (long i = 0; i < channels; ++i) pixel[i] = table[pixel[i]];
  return image;
}
