// The tiles of a page follow its design. To reorder them: MoveToGap.h.
#pragma once

#include <optional>

#include "document/cut/VyrnTilingData.h"

class CZR_VyrnDocument;
class CZR_VyrnPage;

bool ZR_HasTiles(const CZR_VyrnDocument& document);  // any of its pages: one tile is the page itself
std::optional<CZR_Rect> ZR_GetTilingArea(const CZR_VyrnTilingData& tiling);  // units; none: it has no tiles
// The greatest width and height of what the tiles hold of the design, by which copies of a tile are laid out. Units.
Point ZR_GetLongestSides(const CZR_VyrnTilingData& tiling, const CZR_DoubleRect& design);
std::optional<std::size_t> ZR_TileAt(const CZR_VyrnTilingData& tiling, Point inches);

// Brings the tiles to the page's design. Tiles move with a design that has only moved, and give way to a single tile
// when its size has changed. Tiles that were laid out by hand stay, and so do all of which one was cut: their outer
// edges follow a design that has outgrown them, and what lies far beyond gets tiles of its own. If one was cut, and the
// design is now another one, or was scaled, all give way, and the grid is set for new ones of about that size. If a
// single tile is left, the caller calls ZR_RebuildTilingGrid.
void ZR_UpdateTilingArea(CZR_VyrnTilingData& tiling, const CZR_VyrnPage& page);
