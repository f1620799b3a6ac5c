#include "cutting/jobs/TilingEdits.h"

#include <cmath>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "pathops/Crop.h"

namespace {

using Tiling = CZR_VyrnTilingData;
using Side = long CZR_Rect::*;

// A rectangle as a line of one direction sees it: it lies between low and high, and runs from first to last.
struct Sides {
  Side low, high, first, last;
};
constexpr Sides SidesOf(bool isHorizontal) {
  return isHorizontal ? Sides{&CZR_Rect::top, &CZR_Rect::bottom, &CZR_Rect::left, &CZR_Rect::right}
                      : Sides{&CZR_Rect::left, &CZR_Rect::right, &CZR_Rect::top, &CZR_Rect::bottom};
}

long Across(bool isHorizontal, Point inches) {
  return long(std::clamp((isHorizontal ? inches.y : inches.x) * kUnitsPerInch, -1e9, 1e9));
}

CZR_Rect AreaOf(const Tiling& tiling) { return ZR_GetTilingArea(tiling).value_or(CZR_Rect()); }

// Gives the seams between tiles, and both ends.
std::vector<long> Divide(const Tiling::Axis& axis, long from, long to) {
  constexpr long kSpreadRest = 10;  // units: a rest of no more gets no tile of its own
  const long length = to - from;
  long count = axis.split == Tiling::Even ? long(axis.count) : 1, rest = 0;
  if (const double wanted = axis.size * kUnitsPerInch; axis.split == Tiling::Fixed && wanted >= 1) {
    const auto size = long(std::min(wanted, 1e9));
    count = length / size;
    if (count > 0 && count < kMostTilesInARow && length % size > kSpreadRest) rest = length % size;
  }
  count = std::clamp(count, 1L, std::clamp(length, 1L, kMostTilesInARow));
  std::vector<long> edges;
  for (long i = 0; i <= count; ++i) edges.push_back(from + (length - rest) * i / count);
  if (rest > 0) edges.push_back(to);
  return edges;
}

void MakeCustom(Tiling& tiling) { tiling.columns.split = tiling.rows.split = Tiling::Custom; }

// Gives the part of a line between tiles that moves as one when a tile's edge is dragged. It ends where the tiles on
// both sides end at once. With `isWhole`, it ends only where a tile lies across the line.
CZR_VyrnTilingEdge BuildEdgeGroup(const Tiling& tiling, std::size_t tile, bool isHorizontal, long line, bool isWhole) {
  const Sides sides = SidesOf(isHorizontal);
  const auto area = [&](std::size_t i) -> const CZR_Rect& { return tiling.tiles[i].area; };
  std::vector<std::size_t> along;  // all tiles with a side on the line
  for (std::size_t i = 0; i < tiling.tiles.size(); ++i) {
    if (area(i).*sides.low == line || area(i).*sides.high == line) along.push_back(i);
  }
  std::ranges::stable_sort(along, {}, [&](std::size_t i) { return area(i).*sides.first; });
  const CZR_Rect all = AreaOf(tiling);
  // The border only has tiles on one side. It moves as a whole, or the tiles would no longer make a rectangle.
  const bool joinsTouching = isWhole || line == all.*sides.low || line == all.*sides.high;
  CZR_VyrnTilingEdge edge{isHorizontal};
  bool hasTile = false;
  long end = area(along.front()).*sides.first;
  for (const std::size_t i : along) {
    const bool beginsNewPart = area(i).*sides.first >= end + (joinsTouching ? 1 : 0);
    if (beginsNewPart) {
      if (hasTile) break;
      edge = {isHorizontal};
    }
    (area(i).*sides.high == line ? edge.before : edge.after).push_back(i);
    end = std::max(end, area(i).*sides.last);
    hasTile = hasTile || i == tile;
  }
  return edge;
}

bool MoveBorderOfGrid(Tiling& tiling, const CZR_VyrnTilingEdge& edge, long to) {
  const Sides sides = SidesOf(edge.isHorizontal);
  CZR_Rect area = AreaOf(tiling);
  area.*(edge.before.empty() ? sides.low : sides.high) = to;
  if (area.*sides.low == area.*sides.high) return false;
  if (area.*sides.low > area.*sides.high) std::swap(area.*sides.low, area.*sides.high);
  tiling.tiles = {{area}};
  ZR_RebuildTilingGrid(tiling);
  return true;
}

// Gives the tiles along one side of a removed tile, which can grow into its place. Their `heirSide` touches its
// `goneSide`. Empty: together they are not exactly as long as that side.
std::vector<CZR_Rect*> FindHeirs(Tiling& tiling, const CZR_Rect& gone, const Sides& sides, Side heirSide,
                                 Side goneSide) {
  std::vector<CZR_Rect*> heirs;
  for (auto& [area, active] : tiling.tiles) {
    if (area.*heirSide != gone.*goneSide || area.*sides.first >= gone.*sides.last ||
        area.*sides.last <= gone.*sides.first)
      continue;
    if (area.*sides.first < gone.*sides.first || area.*sides.last > gone.*sides.last) return {};
    heirs.push_back(&area);
  }
  return heirs;
}

std::vector<ObjectPtr> CopyWhatIsIn(const CZR_VyrnPage& page, const CZR_DoubleRect& units) {
  CZR_VyrnObject copies(ObjectKind::Folder);
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) {
    if (units.Overlaps(object->GetBounds())) copies.AddChild(object->Duplicate(DuplicateFlags::Geometry));
  }
  copies.UpdateTransform();
  if (ZR_Chop(ZR_GetMembers(copies), ZR_ScaledBox(units, 1 / kUnitsPerInch)) == 0) return {};
  std::vector<ObjectPtr> remains = copies.RemoveAllChildren(Leaving::InPlace);
  std::erase_if(remains, [](const ObjectPtr& object) { return object->IsEmpty(); });
  return remains;
}

}  // namespace

void ZR_RebuildTilingGrid(Tiling& tiling) {
  if (tiling.tiles.empty()) return;
  const CZR_Rect area = AreaOf(tiling);
  const std::vector<long> xs = Divide(tiling.columns, area.left, area.right);
  const std::vector<long> ys = Divide(tiling.rows, area.top, area.bottom);
  tiling.tiles.clear();
  tiling.keepsSeams = false;
  for (std::size_t y = 1; y < ys.size(); ++y) {
    for (std::size_t x = 1; x < xs.size(); ++x) tiling.tiles.push_back({{xs[x - 1], ys[y - 1], xs[x], ys[y]}});
  }
}

std::optional<CZR_VyrnTilingEdge> ZR_FindTileEdge(const Tiling& tiling, Point at, bool isWhole, long toleranceInUnits) {
  for (std::size_t i = 0; i < tiling.tiles.size(); ++i) {
    const CZR_Rect& area = tiling.tiles[i].area;
    for (const bool isHorizontal : {true, false}) {
      const Sides sides = SidesOf(isHorizontal);
      const long across = Across(isHorizontal, at), along = Across(!isHorizontal, at);
      if (along < area.*sides.first || along > area.*sides.last) continue;
      for (const long line : {area.*sides.low, area.*sides.high}) {
        if (std::abs(across - line) <= toleranceInUnits) return BuildEdgeGroup(tiling, i, isHorizontal, line, isWhole);
      }
    }
  }
  return std::nullopt;
}

bool ZR_MoveTileEdge(Tiling& tiling, const CZR_VyrnTilingEdge& edge, Point to) {
  const Sides sides = SidesOf(edge.isHorizontal);
  const long line = Across(edge.isHorizontal, to);
  const bool isGrid = tiling.columns.split != Tiling::Custom || tiling.rows.split != Tiling::Custom;
  if (isGrid && (edge.before.empty() || edge.after.empty())) return MoveBorderOfGrid(tiling, edge, line);
  if (std::ranges::any_of(edge.before, [&](std::size_t i) { return line <= tiling.tiles[i].area.*sides.low; }) ||
      std::ranges::any_of(edge.after, [&](std::size_t i) { return line >= tiling.tiles[i].area.*sides.high; })) {
    return false;
  }
  for (const std::size_t i : edge.before) tiling.tiles[i].area.*sides.high = line;
  for (const std::size_t i : edge.after) tiling.tiles[i].area.*sides.low = line;
  MakeCustom(tiling);
  return true;
}

bool ZR_SplitTiles(Tiling& tiling, TileLine line, Point at) {
  const Sides sides = SidesOf(line.isHorizontal);
  const long across = Across(line.isHorizontal, at);
  const std::optional<std::size_t> hit = ZR_TileAt(tiling, at);
  if (!hit) return false;
  std::vector<CZR_VyrnTilingData_Tile> tiles;
  for (std::size_t i = 0; i < tiling.tiles.size(); ++i) {
    tiles.push_back(tiling.tiles[i]);
    CZR_Rect second = tiling.tiles[i].area;
    if (!(line.isWhole || i == hit) || across <= second.*sides.low || across >= second.*sides.high) continue;
    tiles.back().area.*sides.high = across;
    tiles.back().active = true;  // both parts are cut, even if the whole was switched off
    second.*sides.low = across;
    tiles.push_back({second});
  }
  if (tiles.size() == tiling.tiles.size()) return false;
  tiling.tiles = std::move(tiles);
  (line.isHorizontal ? tiling.rows : tiling.columns).split = Tiling::Custom;
  return true;
}

bool ZR_RemoveTile(Tiling& tiling, std::size_t index) {
  const CZR_Rect gone = tiling.tiles[index].area;
  for (const Sides& sides : {SidesOf(true), SidesOf(false)}) {
    for (const auto& [heirSide, goneSide] : {std::pair(sides.high, sides.low), {sides.low, sides.high}}) {
      const std::vector<CZR_Rect*> heirs = FindHeirs(tiling, gone, sides, heirSide, goneSide);
      if (heirs.empty()) continue;
      for (CZR_Rect* const heir : heirs) heir->*heirSide = gone.*heirSide;
      tiling.tiles.erase(tiling.tiles.begin() + std::ptrdiff_t(index));
      MakeCustom(tiling);
      return true;
    }
  }
  return false;
}

std::size_t ZR_TilesToPages(CZR_VyrnDocument& document, const Tiling& tiling) {
  const CZR_VyrnPage& source = *document.GetCurrentPage();
  std::size_t count = 0;
  for (const CZR_VyrnTilingData_Tile& tile : tiling.tiles) {
    std::vector<ObjectPtr> objects = CopyWhatIsIn(source, tiling.GetCutRect(tile));
    if (objects.empty()) continue;
    auto page = std::make_unique<CZR_VyrnPage>(document);
    page->SetName(ZR_FormatText("Tile %d", ++count));
    page->GetRoot().AddChildren(std::move(objects));
    document.AddPage(std::move(page));
  }
  return count;
}
