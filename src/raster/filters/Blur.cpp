#include "raster/filters/Blur.h"

#include <algorithm>
#include <cmath>

#include "core/threads/Parallel.h"

namespace {

long CountColors(const CZR_Image& image) { return std::min(image.GetBytesPerPixel(), 3L); }

// Calls filter(Bytes&) for each colour channel of each row, and then of each column.
void FilterLines(CZR_Image& image, auto filter) {
  constexpr long kTogether = 64;  // lines of one task: neighbouring columns share their cache
  // `apart` and `step` are bytes: from one line to the next, and from one pixel of a line to the next.
  const auto pass = [&](long lines, long apart, long length, long step) {
    ZR_RunInParallel(static_cast<std::size_t>((lines + kTogether - 1) / kTogether), [&](std::size_t task) {
      Bytes values(static_cast<std::size_t>(length));
      const long first = static_cast<long>(task) * kTogether;
      for (long line = first; line < std::min(lines, first + kTogether); ++line) {
        for (long color = 0; color < CountColors(image); ++color) {
          std::uint8_t* const start = image.GetPixelAddress(0, 0) + line * apart + color;
          for (long i = 0; i < length; ++i) values[i] = start[i * step];
          filter(values);
          for (long i = 0; i < length; ++i) start[i * step] = values[i];
        }
      }
    });
  };
  pass(image.GetHeight(), image.GetRowBytes(), image.GetWidth(), image.GetBytesPerPixel());
  pass(image.GetWidth(), image.GetBytesPerPixel(), image.GetHeight(), image.GetRowBytes());
}

// Beyond its ends, a line is continued with its first and last values. From pixel to pixel, the weighted sum changes by
// the sum of the values ahead less that of the values behind.
void BlurTriangular(Bytes& values, long radius) {
  const Bytes old = values;
  const auto at = [&](long i) -> long { return old[std::clamp(i, 0L, std::ssize(old) - 1)]; };
  long sum = 0, change = 0;
  for (long i = -radius; i <= radius; ++i) sum += (radius + 1 - std::abs(i)) * at(i);
  for (long i = 0; i <= radius; ++i) change += at(i + 1) - at(-i);
  for (long x = 0; x < std::ssize(old); ++x) {
    values[x] = static_cast<std::uint8_t>(sum / ((radius + 1) * (radius + 1)));
    sum += change;
    change += at(x + radius + 2) - 2 * at(x + 1) + at(x - radius);
  }
}

// Each pixel gets a mean in which earlier ones count less and less: forwards, then backwards. What the means still hold
// at the end is added to the first pixels, as the mean began with black.
void BlurRecursive(Bytes& values, double pole) {
  double first = 0, second = 0;
  const auto feed = [&](double value) {
    first = first * pole + value * (1 - pole);
    second = second * pole + first * (1 - pole);
    return second;
  };
  for (std::uint8_t& value : values) value = static_cast<std::uint8_t>(feed(value));
  for (auto value = values.rbegin(); value != values.rend(); ++value) *value = static_cast<std::uint8_t>(feed(*value));
  for (std::uint8_t& value : values) {
    feed(0);
    if (first + second < 1 / 255.0) break;
    value = static_cast<std::uint8_t>(std::min(255.0, value + second));
  }
}

}  // namespace

CZR_Image ZR_GaussianBlur(CZR_Image image, double radius) {
  if (radius >= 1) FilterLines(image, [&](Bytes& line) { BlurTriangular(line, static_cast<long>(radius)); });
  return image;
}

CZR_Image ZR_HighPass(const CZR_Image& image, double radius) {
  CZR_Image result = image;
  if (radius > 0) {
    const double q = 2 / (radius * radius) + 1;
    FilterLines(result, [pole = q - std::sqrt(q * q - 1)](Bytes& line) { BlurRecursive(line, pole); });
  }
  const std::uint8_t* const from = image.GetPixelAddress(0, 0);
  std::uint8_t* const to = result.GetPixelAddress(0, 0);
  const long step = image.GetBytesPerPixel(), colors = CountColors(image), end = std::ssize(image.GetPixels());
  for (long pixel = 0; pixel < end; pixel += step)
    for (long i = pixel; i < pixel + colors; ++i)
      to[i] = static_cast<std::uint8_t>(std::clamp(from[i] - to[i] + 128, 0, 255));
  return result;
}
