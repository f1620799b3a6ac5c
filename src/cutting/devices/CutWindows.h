// A long job is cut piece by piece, so that the material runs back and forth only a little: in sections along the
// feed, or between registration marks. Neighbouring windows overlap by 60 steps.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "cutting/models/CutterValues.h"

inline constexpr double kOpen = 0x1p40;  // the edge of a window that has none

struct MarkTile {
  CZR_DoubleRect window{-kOpen, -kOpen, kOpen, kOpen};  // in steps from its own first mark
  Steps corner{}, size{};                               // from the first mark of all
  Steps toNext{};  // from its first mark to that of the next tile; of the last one: to the end of its row
};

// Of what lies between those x. The first and the last one are open to the outside.
std::vector<CZR_DoubleRect> ZR_MakeSections(double from, double to, double length);
// Row by row along the feed. A segment of 0 is all of that side.
std::vector<MarkTile> ZR_MakeMarkTiles(Steps distances, Point segment);

// The window before that one has all of it, and it is too long to be cut twice, as the ends of lines are.
bool ZR_IsCutBefore(Point from, Point to, const CZR_DoubleRect& window);

std::optional<std::pair<Point, Point>> ZR_ClipSegment(Point from, Point to, const CZR_DoubleRect& window);
