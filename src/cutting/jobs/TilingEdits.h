// Laying out tiles, as a grid or by hand. Every edit leaves them covering their area exactly once. Points are inches.
#pragma once

#include "cutting/jobs/Tiles.h"

class CZR_VyrnDocument;

inline constexpr long kMostTilesInARow = 500;

void ZR_RebuildTilingGrid(CZR_VyrnTilingData& tiling);  // over the same area, from its columns and rows; all are active

struct TileLine {
  bool isHorizontal = true;
  bool isWhole = true;  // through the whole area; else as short as can be
};

// An edge between tiles, which may be dragged. It is valid while no tile comes or goes.
struct CZR_VyrnTilingEdge {
  bool isHorizontal = true;
  std::vector<std::size_t> before{},
      after{};  // the tiles above and below it, or left and right; on the border, one is empty
};

std::optional<CZR_VyrnTilingEdge> ZR_FindTileEdge(const CZR_VyrnTilingData& tiling, Point at, bool isWhole,
                                                  long toleranceInUnits = 4);

// False: nothing has changed.
bool ZR_MoveTileEdge(CZR_VyrnTilingData& tiling, const CZR_VyrnTilingEdge& edge, Point to);
bool ZR_SplitTiles(CZR_VyrnTilingData& tiling, TileLine line, Point at);
bool ZR_RemoveTile(CZR_VyrnTilingData& tiling, std::size_t index);  // its neighbours on one side take its place

// Makes a new page of each tile that has something of the current page in it, in the edit that is open. Gives the
// number of pages.
std::size_t ZR_TilesToPages(CZR_VyrnDocument& document, const CZR_VyrnTilingData& tiling);
