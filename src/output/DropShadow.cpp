#include "output/DropShadow.h"

#include <cairo.h>

#include <array>
#include <cmath>

#include "core/Bytes.h"
#include "draw/DrawContext.h"

namespace {

// Three box blurs after each other come close to a Gaussian one.
std::array<long, 3> BoxRadii(double sigma) {
  constexpr double kCount = 3, kWidest = 1000;
  const double variance = 12 * std::pow(sigma > 0 ? std::min(sigma, kWidest) : 0, 2);
  const long radius = (static_cast<long>(std::sqrt(variance / kCount + 1)) - 1) / 2;
  const double width = 2.0 * static_cast<double>(radius) + 1;
  const long narrow = std::lround((kCount * (width * width + 4 * width + 3) - variance) / (4 * width + 4));
  return {radius + (narrow < 1), radius + (narrow < 2), radius + (narrow < 3)};
}

struct Plane {  // a byte a pixel; beyond it all is 0
  std::uint8_t* pixels;
  long width, height, stride;

  std::uint8_t* Row(long y) const { return pixels + y * stride; }
};

class BoxMean {
 public:
  explicit BoxMean(long radius) : m_factor((1u << 24) / static_cast<std::uint32_t>(2 * radius + 1)) {}
  std::uint8_t operator()(std::uint32_t sum) const {
    return static_cast<std::uint8_t>((sum * m_factor + (1u << 23)) >> 24);
  }

 private:
  std::uint32_t m_factor;
};

void BlurRows(const Plane& plane, long radius) {
  const BoxMean mean(radius);
  Bytes padded(static_cast<std::size_t>(plane.width + 2 * radius));
  for (long y = 0; y < plane.height; ++y) {
    std::uint8_t* const row = plane.Row(y);
    std::copy_n(row, plane.width, &padded[radius]);
    std::uint32_t sum = 0;
    for (long x = radius; x < 2 * radius; ++x) sum += padded[x];
    for (long x = 0; x < plane.width; ++x) {
      sum += padded[x + 2 * radius];
      row[x] = mean(sum);
      sum -= padded[x];
    }
  }
}

// Row by row, with a sum for each column.
void BlurColumns(const Plane& plane, long radius) {
  const BoxMean mean(radius);
  const long width = plane.width;
  const Bytes old(plane.Row(0), plane.Row(plane.height)), nothing(static_cast<std::size_t>(width));
  const auto oldRow = [&](long y) { return y >= 0 && y < plane.height ? &old[y * plane.stride] : nothing.data(); };
  std::vector<std::uint32_t> sums(static_cast<std::size_t>(width));
  for (long y = -radius; y < plane.height; ++y) {
    const std::uint8_t *coming = oldRow(y + radius), *going = oldRow(y - radius - 1);
    for (long x = 0; x < width; ++x) sums[x] += coming[x] - going[x];
    if (y >= 0) std::ranges::transform(sums, plane.Row(y), mean);
  }
}

}  // namespace

bool ZR_PaintShadow(CZR_DrawContext& picture, const DropShadow& shadow, const CZR_DoubleRect& area,
                    const std::function<void(CZR_DrawContext&)>& draw) {
  const std::array<long, 3> radii = BoxRadii(shadow.blur);
  const auto reach = static_cast<double>(radii[0] + radii[1] + radii[2] + 1);
  const CZR_DoubleRect all = picture.GetRect();
  const double left = std::floor(std::max(area.left, 0.0) - reach), right = std::min(area.right, all.right) + reach;
  const double top = std::floor(std::max(area.top, 0.0) - reach), bottom = std::min(area.bottom, all.bottom) + reach;
  if (!(left < right && top < bottom)) return true;
  CZR_DrawContext mask;
  if (!mask.CreateSurface(static_cast<long>(right - left) + 1, static_cast<long>(bottom - top) + 1, SurfaceKind::Mask))
    return false;
  mask.Translate(-left, -top);
  draw(mask);
  mask.Flush();
  const Plane plane{mask.GetPixelData(), mask.GetPixelWidth(), mask.GetPixelHeight(), mask.GetStride()};
  if (shadow.opacity < 1)  // then whatever is painted at all casts the same shadow
    std::replace_if(
        plane.Row(0), plane.Row(plane.height), [](std::uint8_t alpha) { return alpha != 0; }, 255);
  for (const long radius : radii) {
    if (radius == 0) continue;
    BlurRows(plane, radius);
    BlurColumns(plane, radius);
  }
  mask.MarkDirty();
  picture.SetColorAlpha(shadow.color, shadow.opacity);
  cairo_mask_surface(picture.GetCairo(), cairo_get_target(mask.GetCairo()), left, top);
  return true;
}
