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

  std::int64_t id = 0;  // an id, since the object may be deleted before the rows are made anew
  long depth = 0;
  bool isContainer = false;

  long GetLeft() const { return kColumns + kIndent * depth; }
};
using LayerRows = std::span<const LayerRow>;

std::vector<LayerRow> ZR_ListLayers(const CZR_VyrnPage& page);  // from the front; after an open group, its members

// The mark that shows where dragged objects would land: between two rows, at some depth.
struct LayerMarker {
  std::size_t boundary = 0;  // the row below the mark
  long depth = 0;

  Point GetPlace() const;  // the mark's left end
};
LayerMarker ZR_FindLayerMarker(LayerRows rows, Point at);

// Moves the selected objects to the mark, as one edit. False: the mark is inside one of them.
bool ZR_DropLayers(CZR_VyrnPage& page, LayerRows rows, const LayerMarker& marker);
