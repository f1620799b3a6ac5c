// A page's tree as the rows of the layers list, and where objects land that are dropped between them.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

struct LayerRow {
  static constexpr long kHeight = 32, kIndent = 16;
  static constexpr long kColumns = 56;  // the width of eye, lock and colour, which no row indents

  std::int64_t id = 0;  // the object may be gone before the rows are made anew
  long depth = 0;
  bool isContainer = false;

  long GetLeft() const { return kColumns + kIndent * depth; }
};
using LayerRows = std::span<const LayerRow>;

std::vector<LayerRow> ZR_ListLayers(const CZR_VyrnPage& page);  // from the front; what is open with what it holds

struct LayerMarker {
  std::size_t boundary = 0;  // above that row
  long depth = 0;

  Point GetPlace() const;  // where it begins
};
LayerMarker ZR_FindLayerMarker(LayerRows rows, Point at);

// The selected objects go there, as one edit. False: nothing can go into itself.
bool ZR_DropLayers(CZR_VyrnPage& page, LayerRows rows, const LayerMarker& marker);
