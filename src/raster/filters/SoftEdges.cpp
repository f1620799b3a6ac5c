#include "raster/filters/SoftEdges.h"

#include <algorithm>
#include <cmath>

#include "core/threads/Job.h"
#include "core/threads/Parallel.h"

namespace {

constexpr long kReach = 3;         // pixels: soft edges are no wider
constexpr double kSameColor = 40;  // of 441 between black and white
using Color = std::array<double, 3>;

struct Sides {
  std::int16_t first, second;
};

Color operator-(const Color& a, const Color& b) { return {a[0] - b[0], a[1] - b[1], a[2] - b[2]}; }
double Dot(const Color& a, const Color& b) { return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]; }
double Length(const Color& a) { return std::sqrt(Dot(a, a)); }

class Edges {
 public:
  Edges(const CZR_Image& image, const CZR_PaletteIndexMap& map)
      : m_image(image), m_map(map), m_width(image.GetWidth()), m_height(image.GetHeight()) {}

  std::int16_t At(long x, long y) const { return m_map.indices[std::size_t(x + y * m_width)]; }

  // Whether a pixel lies in the midst of an area. None of a line does.
  bool IsSolid(long x, long y) const {
    if (x < 1 || y < 1 || x > m_width - 2 || y > m_height - 2) return false;
    const std::int16_t* const row = &m_map.indices[std::size_t(x + y * m_width)];
    for (const long line : {-m_width, 0L, m_width}) {
      for (long i = line - 1; i <= line + 1; ++i) {
        if (row[i] != *row) return false;
      }
    }
    return true;
  }

  // The colours of the two areas that a pixel lies between. None: it belongs to an area, or to a line within one.
  std::optional<Sides> FindSides(long x, long y) const {
    const std::int16_t own = At(x, y);
    std::array<std::pair<int, std::int16_t>, 3> found{};  // how often, and which
    for (long v = std::max(y - kReach, 0L); v <= std::min(y + kReach, m_height - 1); ++v) {
      for (long u = std::max(x - kReach, 0L); u <= std::min(x + kReach, m_width - 1); ++u) {
        const std::int16_t index = At(u, v);
        if (index == m_map.kNone || !IsSolid(u, v)) continue;
        if (index == own) return std::nullopt;
        const auto place =
            std::ranges::find_if(found, [index](const auto& each) { return each.first == 0 || each.second == index; });
        if (place != found.end()) *place = {place->first + 1, index};
      }
    }
    std::ranges::sort(found, std::greater());
    return found[1].first > 0 ? std::optional(Sides{found[0].second, found[1].second}) : std::nullopt;
  }

  // The new colour of a pixel: if it is a mixture of the colours on both sides, the nearer of these, else its own.
  std::int16_t Settle(long x, long y) const {
    const std::int16_t own = At(x, y);
    if (own == m_map.kNone || IsSolid(x, y)) return own;
    const std::optional<Sides> sides = FindSides(x, y);
    if (!sides) return own;
    const std::uint8_t* const pixel = m_image.GetPixelAddress(x, y);
    const Color color{double(pixel[0]), double(pixel[1]), double(pixel[2])}, from = ColorOf(sides->first);
    const Color way = ColorOf(sides->second) - from;
    const double along = std::clamp(Dot(color - from, way) / std::max(Dot(way, way), 1.), 0., 1.);
    const Color mixed{from[0] + along * way[0], from[1] + along * way[1], from[2] + along * way[2]};
    if (Length(color - mixed) > std::max(Length(color - ColorOf(own)), kSameColor)) return own;
    return along < 0.5 ? sides->first : sides->second;
  }

 private:
  Color ColorOf(std::int16_t index) const {
    const ZR_RGBA& entry = m_map.palette[std::size_t(index)];
    return {double(entry.red), double(entry.green), double(entry.blue)};
  }

  const CZR_Image& m_image;
  const CZR_PaletteIndexMap& m_map;
  const long m_width, m_height;
};

}  // namespace

void ZR_SettleSoftEdges(const CZR_Image& image, CZR_PaletteIndexMap& map, const CZR_VyrnProgress* progress) {
  if (image.GetBytesPerPixel() < 3 || map.palette.size() < 3) return;
  const Edges edges(image, map);
  std::vector<std::int16_t> settled(map.indices.size());
  const auto width = std::size_t(image.GetWidth());
  ZR_RunInParallel(std::size_t(image.GetHeight()), [&](std::size_t y) {
    if (progress && progress->IsCancelled()) return;
    for (std::size_t x = 0; x < width; ++x) settled[x + y * width] = edges.Settle(long(x), long(y));
  });
  if (!progress || !progress->IsCancelled()) map.indices = std::move(settled);
}
