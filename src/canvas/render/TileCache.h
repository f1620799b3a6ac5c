// A large drawing kept as tiles of 256 x 256 pixels. Missing tiles are drawn on all cores while the caller waits; what
// is there is only copied.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <unordered_map>

#include "draw/DrawContext.h"

class TileCache {
 public:
  TileCache() = default;                          // its tiles are opaque
  explicit TileCache(std::uint32_t packedColor);  // its tiles are a mask: what is drawn is shown in this colour

  // Draws a part of the drawing, in its points. Several threads call it at once.
  using Draw = std::function<void(CZR_DrawContext& context, const CZR_DoubleRect& part)>;

  void Clear() { m_tiles.clear(); }
  void Invalidate(std::span<const CZR_DoubleRect> parts);  // of the drawing, in its points

  // Shows a part of the view, where `origin` is the point of the drawing at the view's 0, 0. Draws at most `most`
  // missing tiles; the others stay as they were. False: some are still missing, so paint again.
  bool Paint(CZR_DrawContext& view, const CZR_DoubleRect& part, Point origin, const Draw& draw,
             std::size_t most = SIZE_MAX);

 private:
  struct Place {
    std::int32_t column, row;
    friend bool operator==(Place, Place) = default;
  };
  struct HashPlace {
    std::size_t operator()(Place place) const {
      return std::hash<std::uint64_t>()(std::uint64_t(std::uint32_t(place.column)) << 32 | std::uint32_t(place.row));
    }
  };
  struct Tile {
    CZR_DrawContext pixels{};
    std::uint64_t lastUse = 0;
    std::optional<CZR_DoubleRect> stale{};  // the part that has to be drawn again; none: the tile is up to date
  };
  CZR_DoubleRect PartOf(Place place) const;
  void DrawMissing(std::span<const Place> places, const Draw& draw);
  void Show(const CZR_DrawContext& tile, const CZR_Rect& box, std::uint8_t* to, long toStride) const;
  void ForgetOldest(std::size_t visible);

  std::optional<std::uint32_t> m_color{};  // the color of a mask, as in the pixels, opaque
  double m_scale = 1;                      // pixels a point
  std::unordered_map<Place, Tile, HashPlace> m_tiles;
  std::uint64_t m_paints = 0;
};
