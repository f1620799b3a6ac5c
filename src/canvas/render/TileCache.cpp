#include "canvas/render/TileCache.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

#include "core/threads/Parallel.h"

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
  CZR_Point<long> zero{};
};

long TileAt(long pixel) { return pixel >= 0 ? pixel / kSide : -((kSide - 1 - pixel) / kSide); }

CZR_Rect Common(const CZR_Rect& a, const CZR_Rect& b) {
  return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

// Premultiplied colours; most of what is laid over the mat is empty.
void BlendRow(std::uint32_t* to, const std::uint32_t* from, long count) {
  for (long i = 0; i < count; ++i) {
    const std::uint32_t above = from[i];
    if (above == 0) continue;
    const std::uint32_t rest = 256 - (above >> 24);
    const std::uint32_t redBlue = (to[i] & 0xFF00FF) * rest >> 8 & 0xFF00FF;
    const std::uint32_t alphaGreen = (to[i] >> 8 & 0xFF00FF) * rest & 0xFF00FF00;
    to[i] = above + (redBlue | alphaGreen);
  }
}

}  // namespace

CZR_DoubleRect TileCache::PartOf(Place place) const {
  const double side = kSide / m_scale;
  return {place.column * side, place.row * side, (place.column + 1) * side, (place.row + 1) * side};
}

void TileCache::Invalidate(std::span<const CZR_DoubleRect> parts) {
  if (parts.empty()) return;
  for (auto& [place, tile] : m_tiles) {
    const CZR_DoubleRect box = PartOf(place);
    if (std::ranges::any_of(parts, [&](const CZR_DoubleRect& part) { return part.Overlaps(box); }))
      tile.isDrawn = false;
  }
}

void TileCache::Paint(CZR_DrawContext& view, const CZR_DoubleRect& part, Point origin, const Draw& draw) {
  const Screen screen(view);
  if (!screen.data) return;
  if (screen.scale != m_scale) Clear();
  m_scale = screen.scale;
  ++m_paints;

  // All in pixels of the drawing from here on.
  const CZR_Point<long> at{std::lround(origin.x * m_scale), std::lround(origin.y * m_scale)};
  const CZR_Point<long> shift = screen.zero - at;  // to those of the screen
  const auto first = [&](double edge, long from) { return from + std::lround(std::floor(edge * m_scale)); };
  const auto last = [&](double edge, long from) { return from + std::lround(std::ceil(edge * m_scale)); };
  const CZR_Rect needed =
      Common({first(part.left, at.x), first(part.top, at.y), last(part.right, at.x), last(part.bottom, at.y)},
             {-shift.x, -shift.y, screen.GetWidth() - shift.x, screen.GetHeight() - shift.y});
  if (needed.Width() <= 0 || needed.Height() <= 0) return;

  std::vector<Place> places, missing;
  for (long row = TileAt(needed.top); row <= TileAt(needed.bottom - 1); ++row) {
    for (long column = TileAt(needed.left); column <= TileAt(needed.right - 1); ++column) {
      places.push_back({static_cast<std::int32_t>(column), static_cast<std::int32_t>(row)});
      Tile& tile = m_tiles[places.back()];
      tile.lastUse = m_paints;
      if (!tile.isDrawn) missing.push_back(places.back());
    }
  }
  if (draw) DrawMissing(missing, draw);

  for (const Place place : places) {
    const Tile& tile = m_tiles[place];
    if (!tile.pixels.HasSurface()) continue;  // drawn before, or there is no memory for it
    const long left = place.column * kSide, top = place.row * kSide;
    const CZR_Rect box = Common(needed, {left, top, left + kSide, top + kSide});
    const std::uint8_t* const pixels = tile.pixels.GetPixelData();
    for (long y = box.top; y < box.bottom; ++y) {
      const std::uint8_t* const from = pixels + (y - top) * tile.pixels.GetStride() + (box.left - left) * 4;
      std::uint8_t* const to = screen.data + (y + shift.y) * screen.stride + (box.left + shift.x) * 4;
      if (m_kind == Tiles::Cover)
        std::memcpy(to, from, static_cast<std::size_t>(box.Width()) * 4);
      else
        BlendRow(reinterpret_cast<std::uint32_t*>(to), reinterpret_cast<const std::uint32_t*>(from), box.Width());
    }
  }
  ForgetOldest(places.size());
}

void TileCache::DrawMissing(std::span<const Place> places, const Draw& draw) {
  std::vector<std::pair<Place, Tile*>> tiles;
  for (const Place place : places) tiles.emplace_back(place, &m_tiles[place]);
  m_drawn += places.size();
  ZR_RunInParallel(tiles.size(), [&](std::size_t i) {
    const auto [place, tile] = tiles[i];
    if (!tile->pixels.CreateSurface(kSide, kSide, SurfaceKind::Argb)) return;
    const CZR_DoubleRect part = PartOf(place);
    tile->pixels.Save();
    tile->pixels.Clear();
    tile->pixels.Scale(m_scale, m_scale);
    tile->pixels.Translate(-part.left, -part.top);
    draw(tile->pixels, part);
    tile->pixels.Restore();
    tile->pixels.Flush();
    tile->isDrawn = true;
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
