#include "canvas/render/TileCache.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

#include "core/threads/Parallel.h"
#include "geometry/Boxes.h"

namespace {

constexpr long kSide = 256;  // pixels

// The pixels behind a context, and which of them is its point 0, 0.
struct Screen {
  explicit Screen(CZR_DrawContext& context) : surface(cairo_get_target(context.GetCairo())) {
    cairo_surface_flush(surface);
    data = cairo_image_surface_get_data(surface);
    stride = cairo_image_surface_get_stride(surface);
    double unused = 1;
    cairo_surface_get_device_scale(surface, &scale, &unused);
    Point offset, at;
    cairo_surface_get_device_offset(surface, &offset.x, &offset.y);
    cairo_user_to_device(context.GetCairo(), &at.x, &at.y);
    zero = {std::lround(at.x * scale + offset.x), std::lround(at.y * scale + offset.y)};
  }
  ~Screen() { cairo_surface_mark_dirty(surface); }
  Screen(const Screen&) = delete;
  Screen& operator=(const Screen&) = delete;

  long GetWidth() const { return cairo_image_surface_get_width(surface); }
  long GetHeight() const { return cairo_image_surface_get_height(surface); }

  cairo_surface_t* surface;
  std::uint8_t* data = nullptr;  // null: no picture in memory
  long stride = 0;
  double scale = 1;
  CZR_Point<long> zero{};  // the pixel where the context has its 0, 0
};

// The tile that a pixel lies in, rounded down also below 0.
long TileAt(long pixel) { return pixel >= 0 ? pixel / kSide : -((kSide - 1 - pixel) / kSide); }

#ifdef __x86_64__  // twice as fast with wide registers, where the machine has them
#define ZR_FOR_EACH_CPU __attribute__((target_clones("avx2", "default")))
#else
#define ZR_FOR_EACH_CPU
#endif

// The first group of eight is empty: counts how many are, up to the next few that are not.
inline long CountEmpty(const std::uint8_t* mask, long eights) {
  long empty = 1;
  for (std::uint64_t next[4]; empty + 4 <= eights; empty += 4) {
    std::memcpy(next, mask + empty * 8, sizeof(next));
    if (next[0] | next[1] | next[2] | next[3]) break;
  }
  return empty;
}

// Paints one colour through a mask, eight pixels (32 bytes) at a time, and skips the empty parts. Each channel becomes
// (below * (256 - strength) + colour * strength) / 256. That needs 16 bits, so the two channels in a lane of 16 bits
// are blended one after the other: first red and blue, then alpha and green.
ZR_FOR_EACH_CPU void PaintEights(std::uint8_t* to, const std::uint8_t* mask, long eights, std::uint32_t color) {
  using Pixels = std::uint32_t __attribute__((vector_size(32)));
  using Lanes = std::uint16_t __attribute__((vector_size(32)));
  using Strengths = std::uint8_t __attribute__((vector_size(8)));
  const Pixels all = Pixels{} + color;
  const Lanes redBlue = reinterpret_cast<Lanes>(all) & 0xFF, alphaGreen = reinterpret_cast<Lanes>(all) >> 8;
  for (long done = 1; eights > 0; eights -= done, to += done * 32, mask += done * 8) {
    std::uint64_t any;
    std::memcpy(&any, mask, 8);
    done = any == 0 ? CountEmpty(mask, eights) : 1;
    if (any == 0) continue;
    Pixels strength = __builtin_convertvector(reinterpret_cast<Strengths>(any), Pixels);
    strength += strength >> 7;  // from 0 to 255 to 0 to 256
    const Lanes part = reinterpret_cast<Lanes>(strength | strength << 16), rest = 256 - part;
    Lanes below;
    std::memcpy(&below, to, 32);
    below = (((below & 0xFF) * rest + redBlue * part) >> 8) | (((below >> 8) * rest + alphaGreen * part) & 0xFF00);
    std::memcpy(to, &below, 32);
  }
}

// The last pixels of a row, fewer than eight, are painted in a copy.
void PaintRow(std::uint8_t* to, const std::uint8_t* mask, long pixels, std::uint32_t color) {
  const long eights = pixels / 8;
  PaintEights(to, mask, eights, color);
  std::uint8_t last[32]{}, lastMask[8]{};
  const auto rest = static_cast<std::size_t>(pixels % 8);
  std::memcpy(last, to + eights * 32, rest * 4);
  std::memcpy(lastMask, mask + eights * 8, rest);
  PaintEights(last, lastMask, 1, color);
  std::memcpy(to + eights * 32, last, rest * 4);
}

}  // namespace

// From 0x00BBGGRR to the 0xAARRGGBB of cairo's pixels.
TileCache::TileCache(std::uint32_t packedColor)
    : m_color(0xFF000000 | (packedColor & 0xFF) << 16 | (packedColor & 0xFF00) | (packedColor >> 16 & 0xFF)) {}

CZR_DoubleRect TileCache::PartOf(Place place) const {
  const double side = kSide / m_scale;
  return {place.column * side, place.row * side, (place.column + 1) * side, (place.row + 1) * side};
}

void TileCache::Invalidate(std::span<const CZR_DoubleRect> parts) {
  for (auto& [place, tile] : m_tiles) {
    const CZR_DoubleRect box = PartOf(place);
    for (const CZR_DoubleRect& part : parts) {
      if (!part.Overlaps(box)) continue;
      const CZR_DoubleRect stale = ZR_Intersect(part, box);
      if (tile.stale)
        tile.stale->Include(stale);
      else
        tile.stale = stale;
    }
  }
}

bool TileCache::Paint(CZR_DrawContext& view, const CZR_DoubleRect& part, Point origin, const Draw& draw,
                      std::size_t most) {
  const Screen screen(view);
  if (!screen.data) return true;
  if (screen.scale != m_scale) Clear();
  m_scale = screen.scale;
  ++m_paints;

  // All in pixels of the drawing from here on.
  const CZR_Point<long> at{std::lround(origin.x * m_scale), std::lround(origin.y * m_scale)};
  const CZR_Point<long> shift = screen.zero - at;  // from pixels of the drawing to those of the screen
  const auto first = [&](double edge, long from) { return from + std::lround(std::floor(edge * m_scale)); };
  const auto last = [&](double edge, long from) { return from + std::lround(std::ceil(edge * m_scale)); };
  const CZR_Rect needed = ZR_Intersect<CZR_Rect>(
      {first(part.left, at.x), first(part.top, at.y), last(part.right, at.x), last(part.bottom, at.y)},
      {-shift.x, -shift.y, screen.GetWidth() - shift.x, screen.GetHeight() - shift.y});
  if (needed.Width() <= 0 || needed.Height() <= 0) return true;

  std::vector<Place> places, missing;  // the tiles that are seen, and those of them that have to be drawn
  for (long row = TileAt(needed.top); row <= TileAt(needed.bottom - 1); ++row) {
    for (long column = TileAt(needed.left); column <= TileAt(needed.right - 1); ++column) {
      places.push_back({static_cast<std::int32_t>(column), static_cast<std::int32_t>(row)});
      Tile& tile = m_tiles.try_emplace(places.back(), Tile{.stale = PartOf(places.back())}).first->second;
      tile.lastUse = m_paints;
      if (tile.stale) missing.push_back(places.back());
    }
  }
  DrawMissing(std::span(missing).first(std::min(most, missing.size())), draw);

  for (const Place place : places) {
    const long left = place.column * kSide, top = place.row * kSide;
    const CZR_Rect box = ZR_Intersect<CZR_Rect>(needed, {left, top, left + kSide, top + kSide});
    std::uint8_t* const to = screen.data + (box.top + shift.y) * screen.stride + (box.left + shift.x) * 4;
    Show(m_tiles[place].pixels, {box.left - left, box.top - top, box.right - left, box.bottom - top}, to,
         screen.stride);
  }
  ForgetOldest(places.size());
  return missing.size() <= most;
}

void TileCache::Show(const CZR_DrawContext& tile, const CZR_Rect& box, std::uint8_t* to, long toStride) const {
  if (!tile.GetPixelData()) return;  // the tile was never drawn, or there is no memory for it
  const long stride = tile.GetStride();
  const std::uint8_t* from = tile.GetPixelData() + box.top * stride + box.left * (m_color ? 1 : 4);
  for (long y = box.top; y < box.bottom; ++y, from += stride, to += toStride) {
    if (m_color)
      PaintRow(to, from, box.Width(), *m_color);
    else
      std::memcpy(to, from, static_cast<std::size_t>(box.Width()) * 4);
  }
}

void TileCache::DrawMissing(std::span<const Place> places, const Draw& draw) {
  std::vector<std::pair<Place, Tile*>> tiles;
  for (const Place place : places) tiles.emplace_back(place, &m_tiles[place]);
  ZR_RunInParallel(tiles.size(), [&](std::size_t i) {
    const auto [place, tile] = tiles[i];
    CZR_DrawContext& pixels = tile->pixels;
    if (cairo_status(pixels.GetCairo()) != CAIRO_STATUS_SUCCESS) {  // new, or cairo has given up on it
      pixels.ReleaseSurface();
      tile->stale = PartOf(place);
    }
    if (!pixels.CreateSurface(kSide, kSide, m_color ? SurfaceKind::Mask : SurfaceKind::Argb)) return;
    const CZR_DoubleRect whole = PartOf(place);
    // Only whole pixels are drawn anew, so that their neighbors stay as they are.
    const CZR_DoubleRect part{
        std::floor((tile->stale->left - whole.left) * m_scale), std::floor((tile->stale->top - whole.top) * m_scale),
        std::ceil((tile->stale->right - whole.left) * m_scale), std::ceil((tile->stale->bottom - whole.top) * m_scale)};
    pixels.Save();
    pixels.ClipRect(part.left, part.top, part.Width(), part.Height());
    pixels.Clear();
    pixels.Scale(m_scale, m_scale);
    pixels.Translate(-whole.left, -whole.top);
    draw(pixels, {whole.left + part.left / m_scale, whole.top + part.top / m_scale, whole.left + part.right / m_scale,
                  whole.top + part.bottom / m_scale});
    pixels.Restore();
    pixels.Flush();
    tile->stale.reset();
  });
}

// A few views' worth stays, for scrolling back and forth.
void TileCache::ForgetOldest(std::size_t visible) {
  const std::size_t most = std::max<std::size_t>(3 * visible, 128);
  if (m_tiles.size() <= most + visible) return;
  std::vector<std::uint64_t> uses;
  for (const auto& [place, tile] : m_tiles) uses.push_back(tile.lastUse);
  std::ranges::nth_element(uses, uses.end() - static_cast<std::ptrdiff_t>(most));
  const std::uint64_t oldest = uses[uses.size() - most];
  std::erase_if(m_tiles, [&](const auto& entry) { return entry.second.lastUse < oldest; });
}
