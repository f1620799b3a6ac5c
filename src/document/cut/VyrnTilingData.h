// How a page that is larger than the material is cut in pieces: the tiles, in the order of cutting, and the settings
// they were made with.
#pragma once

#include <cstdint>
#include <vector>

#include "geometry/Point.h"

struct CZR_VyrnTilingData_Tile {
  CZR_Rect area{};     // 96 units an inch
  bool active = true;  // false: the tile is not cut
  friend bool operator==(const CZR_VyrnTilingData_Tile&, const CZR_VyrnTilingData_Tile&) = default;
};

struct CZR_VyrnTilingData {
  enum class Split : int { Even, Fixed, Custom };  // Custom: the user has moved or split tiles; only these count then
  using enum Split;

  struct Axis {
    Split split = Even;
    std::int64_t count = 1;  // Even: so many tiles of equal size
    double size = 1;         // Fixed: inches
    bool overlaps = false;
    double overlap = 0;  // inches
    friend bool operator==(const Axis&, const Axis&) = default;
  };

  Axis columns{}, rows{};
  bool keepsSeams = false;  // a tile was cut already: the others keep their seams, to meet it
  std::vector<CZR_VyrnTilingData_Tile> tiles{};

  CZR_Rect GetCutRect(const CZR_VyrnTilingData_Tile& tile) const {  // the tile with its overlaps
    const auto units = [](const Axis& axis) { return axis.overlaps ? long(axis.overlap * 96) : 0; };
    const long x = units(columns), y = units(rows);
    return {tile.area.left - x, tile.area.top - y, tile.area.right + x, tile.area.bottom + y};
  }
  friend bool operator==(const CZR_VyrnTilingData&, const CZR_VyrnTilingData&) = default;
};
