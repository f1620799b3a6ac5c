#include "cutting/jobs/TileJobs.h"

#include "cutting/jobs/CutGroups.h"
#include "cutting/models/VyrnCutter.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "output/CutResult.h"
#include "pathops/Crop.h"

namespace {

constexpr double kRounding = 0.01;  // units: what lies on the edge of the reach is in it

struct Span {
  double from, to;
  double Length() const { return to - from; }
};

// Gives the shortest way along one axis that brings what a tile holds onto the mat. If it is too long, it begins there.
double MoveOnto(Span mat, Span held) {
  return std::max(std::min(std::floor(mat.to - held.to + kRounding), 0.), std::ceil(mat.from - held.from - kRounding));
}

// A tile on its way onto the mat, as one axis has it.
struct TileOnMat {
  Span mat, held;                   // held: what the tile holds of all objects
  double usualMat;                  // the length of the mats that most cutters come with
  double sheetLength, longestTile;  // sheet: all objects
  double origin;                    // where the cutter counts from
};

// Gives how far a tile is moved along one axis so that the cutter reaches it.
// No model tells how far it reaches. A mat of usual size is taken to be the cutter's own, and so is one that is shorter
// than the sheet and has no room for two tiles. A larger mat was laid out for a whole banner: there, the cutter surely
// reaches as far as the longest tile is.
double MoveIntoReach(const TileOnMat& on) {
  const auto& [mat, held, usualMat, sheetLength, longestTile, origin] = on;
  const bool isOwn = mat.Length() <= usualMat || (sheetLength > mat.Length() && mat.Length() < 2 * longestTile);
  const bool isSplit = held.Length() < sheetLength - kRounding;
  const double room = isOwn ? mat.Length() : std::min(longestTile, mat.Length());
  const bool countsBack = origin > mat.from + kUnitsPerInch;
  const Span reach =
      countsBack ? Span{std::min(origin, mat.to) - room, std::min(origin, mat.to)} : Span{mat.from, mat.from + room};
  if (!isSplit || held.Length() > room + kRounding) return MoveOnto(mat, held);
  if (held.from >= reach.from - kRounding && held.to <= reach.to + kRounding) return 0;
  return countsBack ? std::floor(reach.to - held.to + kRounding) : std::ceil(reach.from - held.from - kRounding);
}

// Cutters that come with a mat show it as their maker's; the mats of others only stand for the material.
bool FeedsMat(const CZR_VyrnCutter& cutter) {
  const MatLook look = cutter.GetBrand().mat.look;
  const bool hasOwn = look != MatLook::Grey && look != MatLook::GreyWithoutArrow && look != MatLook::Nalbrook;
  return hasOwn && (cutter.GetSettings().useMat || !HasAny(cutter.GetTraits().flags2, ModelFlags2::MatBox));
}

// Gives the part of an object that lies on a tile, moved with the tile. Null: nothing of it is cut there.
ObjectPtr CropObject(const CZR_VyrnObject& object, const CZR_DoubleRect& area, const CZR_DoubleRect& reach, Point shift,
                     bool isArea) {
  ObjectPtr piece = ZR_Crop(object, area, isArea);
  if (piece && !reach.Contains(piece->GetBounds())) piece = ZR_Crop(*piece, reach, false);
  if (!piece) return nullptr;
  if (shift != Point{}) piece->Transform(CZR_Matrix::Translation(shift.x, shift.y), TransformFlags::Store);
  piece->Walk([&object](CZR_VyrnObject& each) { each.SetTreeOrder(object.GetTreeOrder()); });
  return ZR_ListCutPaths(std::array{piece.get()}).empty() ? nullptr : std::move(piece);
}

// Gives what a job has on one tile, moved with the tile. `pieces` gets the objects that are made for that.
CZR_VyrnCutJob CropToTile(const CZR_VyrnCutJob& job, const CZR_Rect& tile, Point shift, const CZR_DoubleRect& mat,
                          bool isPrinted, std::vector<ObjectPtr>& pieces) {
  const CZR_DoubleRect area = tile, reach = ZR_MovedBox(ZR_Inset(mat, -kRounding), shift * -1);
  const auto x = long(shift.x), y = long(shift.y);
  CZR_VyrnCutJob cropped = job;
  cropped.tile = {tile.left + x, tile.top + y, tile.right + x, tile.bottom + y};
  cropped.tileShift = shift;
  cropped.objects.clear();
  for (std::vector<Point>& outline : cropped.opened) {
    for (Point& at : outline) at = at + shift;
  }
  // Only lasers have painted objects. They end them at the tile's edge by themselves, and are offered no tiles to move.
  std::erase_if(cropped.painted, [&](const CZR_VyrnObject* object) { return !area.Overlaps(object->GetBounds()); });
  bool hasDesign = false;
  for (CZR_VyrnObject* const object : job.objects) {
    const std::vector<CutPath> paths = ZR_ListCutPaths({&object, 1});
    const CZR_DoubleRect box = ZR_BoundsOfPaths(paths);
    // A printed sheet is not cut apart between its tiles, so its outlines stay open at their edges.
    const bool isArea =
        !isPrinted && std::ranges::all_of(paths, [](const CutPath& each) { return each.path->IsClosed(); });
    const bool staysWhole = area.Contains(box) && reach.Contains(box) && shift == Point{};
    if (staysWhole) {
      cropped.objects.push_back(object);
    } else {
      ObjectPtr piece = area.Overlaps(box) ? CropObject(*object, area, reach, shift, isArea) : nullptr;
      if (!piece) continue;
      cropped.objects.push_back(pieces.emplace_back(std::move(piece)).get());
    }
    hasDesign = hasDesign || !ZR_IsForAllColors(*object);
  }
  // Weeding lines and marks around nothing only cost material.
  if (!hasDesign && !std::ranges::all_of(job.objects, [](const auto* each) { return ZR_IsForAllColors(*each); }))
    cropped.objects.clear();
  return cropped;
}

}  // namespace

// A laser's mat is its bed, and a Brother knows its own.
std::optional<CutReach::Carriage> ZR_FindCarriage(const CZR_VyrnCutter& cutter, const DocumentMat& mat) {
  if (cutter.GetBrand().IsLaser() || cutter.GetTraits().device == DeviceKind::Brother) return std::nullopt;
  const CutFrame frame = cutter.MakeFrame(mat);
  const Point origin = frame.FlipFromDevice({});
  return CutReach::Carriage{
      mat.GetOrientation() == DocumentMat::Horizontal,
      FeedsMat(cutter),
      {origin.x / frame.stepsPerInch.x * kUnitsPerInch, origin.y / frame.stepsPerInch.y * kUnitsPerInch}};
}

// A tile is moved as little as brings what it holds onto the mat, in whole units. If it is too large for that, its top
// left corner is on the mat. Objects that are not ticked count, too: they may be cut later, and have to fit.
// A tile that lies beside the carriage, or beyond the cutter's own mat, begins at its origin. A single tile is the page
// as it lies.
Point CutReach::GetShift(const CZR_VyrnTilingData& tiling, const CZR_Rect& tile) const {
  // How far the cutter reaches is guessed by the usual mats and by the longest tile: see MoveIntoReach.
  constexpr double kUsualWidth = 12.1 * kUnitsPerInch, kUsualLength = 24.1 * kUnitsPerInch;  // of mats, rounded up
  if (tiling.tiles.size() < 2) return {};
  const CZR_DoubleRect held = ZR_Intersect<CZR_DoubleRect>(sheet, tile);
  const Span matX{mat.left, mat.right}, matY{mat.top, mat.bottom};
  const Span x{held.left, held.right}, y{held.top, held.bottom};
  Point shift{MoveOnto(matX, x), MoveOnto(matY, y)};
  if (!carriage) return shift;
  const auto& [runsAlongY, feedsMat, origin] = *carriage;
  CZR_Point<long> longest;
  for (const CZR_VyrnTilingData_Tile& each : tiling.tiles) {
    const CZR_Rect area = tiling.GetCutRect(each);
    longest = {std::max(longest.x, area.Width()), std::max(longest.y, area.Height())};
  }
  const double usualX = runsAlongY ? kUsualLength : kUsualWidth, usualY = runsAlongY ? kUsualWidth : kUsualLength;
  // Along the feed, only a mat has an end.
  if (feedsMat || !runsAlongY)
    shift.x = MoveIntoReach({.mat = matX,
                             .held = x,
                             .usualMat = usualX,
                             .sheetLength = sheet.Width(),
                             .longestTile = double(longest.x),
                             .origin = origin.x});
  if (feedsMat || runsAlongY)
    shift.y = MoveIntoReach({.mat = matY,
                             .held = y,
                             .usualMat = usualY,
                             .sheetLength = sheet.Height(),
                             .longestTile = double(longest.y),
                             .origin = origin.y});
  return shift;
}

std::optional<std::size_t> CutReach::FindTileBeyond(const CZR_VyrnTilingData& tiling) const {
  for (std::size_t i = 0; i < tiling.tiles.size(); ++i) {
    const CZR_Rect tile = tiling.GetCutRect(tiling.tiles[i]);
    if (!tiling.tiles[i].active || !design.Overlaps(tile)) continue;
    const CZR_DoubleRect held = ZR_MovedBox(ZR_Intersect<CZR_DoubleRect>(design, tile), GetShift(tiling, tile));
    if (!ZR_Inset(mat, -kRounding).Contains(held)) return i;
  }
  return std::nullopt;
}

TileJobs ZR_SplitIntoTiles(std::span<const CZR_VyrnCutJob> jobs, const CZR_VyrnTilingData& tiling,
                           const CutReach& reach, bool isPrinted) {
  TileJobs split;
  for (std::size_t i = 0; i < tiling.tiles.size(); ++i) {
    if (!tiling.tiles[i].active) continue;
    const CZR_Rect tile = isPrinted ? tiling.tiles[i].area : tiling.GetCutRect(tiling.tiles[i]);
    const Point shift = isPrinted ? Point{} : reach.GetShift(tiling, tile);
    for (const CZR_VyrnCutJob& job : jobs) {
      CZR_VyrnCutJob cropped = CropToTile(job, tile, shift, reach.mat, isPrinted, split.pieces);
      cropped.name += ZR_FormatText(" Tile %d", i + 1);
      if (!cropped.objects.empty() || !cropped.painted.empty()) split.jobs.push_back(std::move(cropped));
    }
  }
  return split;
}
