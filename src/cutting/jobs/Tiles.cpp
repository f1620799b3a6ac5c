#include "cutting/jobs/Tiles.h"

#include <cmath>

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
  return {std::lround(design.left) - kMargin, std::lround(design.top) - kMargin, std::lround(design.right) + kMargin,
          std::lround(design.bottom) + kMargin};
}

// Edges between tiles stay where they are.
void GrowTo(CZR_VyrnTilingData& tiling, const CZR_DoubleRect& old, const CZR_Rect& area) {
  for (auto& [its, active] : tiling.tiles) {
    if (double(its.left) == old.left) its.left = std::min(its.left, area.left);
    if (double(its.top) == old.top) its.top = std::min(its.top, area.top);
    if (double(its.right) == old.right) its.right = std::max(its.right, area.right);
    if (double(its.bottom) == old.bottom) its.bottom = std::max(its.bottom, area.bottom);
  }
}

}  // namespace

bool ZR_HasTiles(const CZR_VyrnDocument& document) {
  return std::ranges::any_of(document.GetPages(), [](const auto& page) { return page->tiling.tiles.size() > 1; });
}

std::optional<CZR_DoubleRect> ZR_GetTilingArea(const CZR_VyrnTilingData& tiling) {
  if (tiling.tiles.empty()) return std::nullopt;
  CZR_DoubleRect all = tiling.tiles.front().area;
  for (const CZR_VyrnTilingData_Tile& tile : tiling.tiles) all.Include(CZR_DoubleRect(tile.area));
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
  const CZR_DoubleRect wanted = area;
  if (const std::optional<CZR_DoubleRect> old = ZR_GetTilingArea(tiling)) {
    const Point near{wanted.left - old->left, wanted.top - old->top};
    const Point far{wanted.right - old->right, wanted.bottom - old->bottom};
    if (ZR_IsNear(near, {}, 5.5) && ZR_IsNear(far, {}, 5.5)) return;
    if (ZR_IsNear(near, far, 4.5)) {
      const long x = long(near.x), y = long(near.y);
      for (auto& [its, active] : tiling.tiles) its = {its.left + x, its.top + y, its.right + x, its.bottom + y};
      return;
    }
    const bool isByHand =
        tiling.columns.split == CZR_VyrnTilingData::Custom || tiling.rows.split == CZR_VyrnTilingData::Custom;
    const CZR_DoubleRect& design = page.GetRoot().GetBounds();
    const bool fitsOne = std::ranges::any_of(tiling.tiles, [&design](const CZR_VyrnTilingData_Tile& tile) {
      return tile.area.Width() >= design.Width() && tile.area.Height() >= design.Height();
    });
    if (isByHand || (tiling.keepsSeams && !fitsOne)) return old->Contains(design) ? void() : GrowTo(tiling, *old, area);
  }
  tiling.keepsSeams = false;
  tiling.tiles = {{area}};
}
