#include "cutting/jobs/Tiles.h"

#include <cmath>

#include "cutting/jobs/TilingEdits.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

constexpr long kMargin = 9;  // units: a tenth of an inch

CZR_Rect AreaAround(const CZR_VyrnPage& page) {
  const CZR_DoubleRect& design = page.GetRoot().GetBounds();
  if ((design.Width() == 0 && design.Height() == 0) || !ZR_IsFinite(design)) {
    const Point mat = page.GetDocument().GetMat().GetOrientedMatSize() * kUnitsPerInch;
    return {0, 0, std::lround(mat.x), std::lround(mat.y)};
  }
  const auto side = [](double at) { return std::lround(std::clamp(at, -1e9, 1e9)); };  // of a damaged drawing, too
  return {side(design.left) - kMargin, side(design.top) - kMargin, side(design.right) + kMargin,
          side(design.bottom) + kMargin};
}

using Tile = CZR_VyrnTilingData_Tile;
using Side = long CZR_Rect::*;

constexpr double kMostGrowth = 1.1;  // of a tile that was as wide as the material: it still has a margin

long LongestAlong(const std::vector<Tile>& tiles, Side low, Side high) {
  long longest = 1;
  for (const Tile& tile : tiles) longest = std::max(longest, tile.area.*high - tile.area.*low);
  return longest;
}

// Makes the tiles follow a design that has grown. Edges between tiles stay where they are, and outer ones move with the
// design. If that would make a tile too long for the material, what lies beyond its old edge gets tiles of its own.
void GrowAlong(std::vector<Tile>& tiles, Side low, Side high, const CZR_Rect& old, const CZR_Rect& area) {
  const long longest = LongestAlong(tiles, low, high);
  const bool isDivided = longest < old.*high - old.*low;
  const auto fits = [&](long length) { return !isDivided || double(length) <= double(longest) * kMostGrowth; };
  std::vector<Tile> grown;
  for (const Tile& tile : tiles) {
    const auto add = [&](long from, long to, bool active) {
      grown.push_back({tile.area, active});
      grown.back().area.*low = from;
      grown.back().area.*high = to;
    };
    const auto addNewTiles = [&](long from, long to) {
      const long count = std::min((to - from + longest - 1) / longest, kMostTilesInARow);
      for (long i = 0; i < count; ++i) add(from + (to - from) * i / count, from + (to - from) * (i + 1) / count, true);
    };
    const long oldFrom = tile.area.*low, oldTo = tile.area.*high;
    // The ends that the tile should have: those on the outside go as far as the design does now.
    const long wantedFrom = oldFrom == old.*low ? std::min(oldFrom, area.*low) : oldFrom;
    const long wantedTo = oldTo == old.*high ? std::max(oldTo, area.*high) : oldTo;
    const long from = fits(oldTo - wantedFrom) ? wantedFrom : oldFrom;
    const long to = fits(wantedTo - from) ? wantedTo : oldTo;
    if (from > wantedFrom) addNewTiles(wantedFrom, from);
    add(from, to, tile.active);
    if (to < wantedTo) addNewTiles(to, wantedTo);
  }
  tiles = std::move(grown);
}

// Whether the whole design was scaled: then no tile that was cut before fits it.
bool IsScaled(const CZR_Rect& old, const CZR_Rect& area) {
  constexpr double kLeast = 0.02, kSame = 0.002, kSlack = 0.05;  // weeding lines around the design may be new
  const auto length = [](long sides) { return double(std::max(sides - 2 * kMargin, 1L)); };
  const double x = length(area.Width()) / length(old.Width()), y = length(area.Height()) / length(old.Height());
  const long border = old.left - area.left;  // a frame around a square has made it larger, too
  const bool isFramed = border > 0 && std::abs(old.top - area.top - border) <= 1 &&
                        std::abs(area.right - old.right - border) <= 1 &&
                        std::abs(area.bottom - old.bottom - border) <= 1;
  const double change = std::abs(x - 1);
  return !isFramed && change > kLeast && std::abs(x - y) < std::max(kSame, kSlack * change);
}

// Gives the grid as many tiles as the area needs if they are about as large as the old ones, which have fitted the
// material.
void SetGridFor(CZR_VyrnTilingData& tiling, const CZR_Rect& area) {
  const auto divide = [&](CZR_VyrnTilingData::Axis& axis, Side low, Side high) {
    if (axis.split != CZR_VyrnTilingData::Even || axis.count < 2) return;
    const double longest = double(LongestAlong(tiling.tiles, low, high));
    axis.count = std::max(1L, std::lround(std::ceil(double(area.*high - area.*low) / longest - 0.01)));
  };
  divide(tiling.columns, &CZR_Rect::left, &CZR_Rect::right);
  divide(tiling.rows, &CZR_Rect::top, &CZR_Rect::bottom);
}

}  // namespace

bool ZR_HasTiles(const CZR_VyrnDocument& document) {
  return std::ranges::any_of(document.GetPages(), [](const auto& page) { return page->tiling.tiles.size() > 1; });
}

std::optional<CZR_Rect> ZR_GetTilingArea(const CZR_VyrnTilingData& tiling) {
  if (tiling.tiles.empty()) return std::nullopt;
  CZR_Rect all = tiling.tiles.front().area;
  for (const auto& [area, active] : tiling.tiles) {
    all = {std::min(all.left, area.left), std::min(all.top, area.top), std::max(all.right, area.right),
           std::max(all.bottom, area.bottom)};
  }
  return all;
}

Point ZR_GetLongestSides(const CZR_VyrnTilingData& tiling, const CZR_DoubleRect& design) {
  if (tiling.tiles.size() < 2) return {design.Width(), design.Height()};
  Point longest;
  for (const CZR_VyrnTilingData_Tile& tile : tiling.tiles) {
    const CZR_DoubleRect area = tiling.GetCutRect(tile);
    if (!tile.active || !area.Overlaps(design)) continue;
    const CZR_DoubleRect piece = ZR_Intersect(area, design);
    longest = {std::max(longest.x, piece.Width()), std::max(longest.y, piece.Height())};
  }
  return longest;
}

std::optional<std::size_t> ZR_TileAt(const CZR_VyrnTilingData& tiling, Point inches) {
  const Point at{std::trunc(inches.x * kUnitsPerInch), std::trunc(inches.y * kUnitsPerInch)};
  for (std::size_t i = 0; i < tiling.tiles.size(); ++i) {
    if (CZR_DoubleRect(tiling.tiles[i].area).Contains(at)) return i;
  }
  return std::nullopt;
}

void ZR_UpdateTilingArea(CZR_VyrnTilingData& tiling, const CZR_VyrnPage& page) {
  const CZR_Rect area = AreaAround(page);
  if (const std::optional<CZR_Rect> old = ZR_GetTilingArea(tiling)) {
    const Point near{double(area.left - old->left), double(area.top - old->top)};
    const Point far{double(area.right - old->right), double(area.bottom - old->bottom)};
    if (ZR_IsNear(near, {}, 5.5) && ZR_IsNear(far, {}, 5.5)) return;  // 5 units are within the margin around it
    if (ZR_IsNear(near, far, 4.5)) {                                  // it has only moved
      const long x = long(near.x), y = long(near.y);
      for (auto& [tile, active] : tiling.tiles) tile = {tile.left + x, tile.top + y, tile.right + x, tile.bottom + y};
      return;
    }
    const bool isByHand =
        tiling.columns.split == CZR_VyrnTilingData::Custom || tiling.rows.split == CZR_VyrnTilingData::Custom;
    const CZR_DoubleRect& design = page.GetRoot().GetBounds();
    const bool fitsOne = std::ranges::any_of(tiling.tiles, [&design](const CZR_VyrnTilingData_Tile& tile) {
      return tile.area.Width() >= design.Width() && tile.area.Height() >= design.Height();
    });
    // Tiles that the user has divided by hand, or has cut already, keep the edges between them. But of those that were
    // cut, none fits a design that was scaled since, or that one tile can hold now.
    if (!isByHand && tiling.keepsSeams && (fitsOne || IsScaled(*old, area))) {
      SetGridFor(tiling, area);
    } else if (isByHand || tiling.keepsSeams) {
      if (CZR_DoubleRect(*old).Contains(design)) return;
      GrowAlong(tiling.tiles, &CZR_Rect::left, &CZR_Rect::right, *old, area);
      return GrowAlong(tiling.tiles, &CZR_Rect::top, &CZR_Rect::bottom, *old, area);
    }
  }
  tiling.keepsSeams = false;
  tiling.tiles = {{area}};  // the caller divides it by the grid
}
