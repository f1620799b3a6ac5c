// Jobs in tiles: a page that is larger than the cutter is cut in parts, each of which is brought into reach.
#pragma once

#include "cutting/jobs/VyrnCutJob.h"
#include "document/cut/VyrnTilingData.h"

class CZR_VyrnCutter;
class DocumentMat;

// What the cutter reaches, and what is to be cut. Units.
struct CutReach {
  struct Carriage {
    bool runsAlongY;  // the page's axis
    bool feedsMat;    // else it feeds a roll, which has no end
    Point origin;     // where the cutter counts from
  };

  CZR_DoubleRect mat{};                // that the cutter reaches
  CZR_DoubleRect design{}, sheet{};    // design: around all that is cut; sheet: also what is not ticked or selected
  std::optional<Carriage> carriage{};  // none: it reaches the whole mat, as lasers do

  // How far the tile is moved, so that what it holds lies on the mat: as little as that takes, in whole units.
  Point GetShift(const CZR_VyrnTilingData& tiling, const CZR_Rect& tile) const;
  // The first tile that lies in part beyond the reach.
  std::optional<std::size_t> FindTileBeyond(const CZR_VyrnTilingData& tiling) const;
};
std::optional<CutReach::Carriage> ZR_FindCarriage(const CZR_VyrnCutter& cutter, const DocumentMat& mat);

struct TileJobs {
  std::vector<CZR_VyrnCutJob> jobs{};
  std::vector<ObjectPtr> pieces{};  // which the jobs have in place of objects that run on in other tiles
};
// Of several tiles, one that lies beyond the reach is moved into it, unless the cut must meet a print.
TileJobs ZR_SplitIntoTiles(std::span<const CZR_VyrnCutJob> jobs, const CZR_VyrnTilingData& tiling,
                           const CutReach& reach, bool isPrinted);
