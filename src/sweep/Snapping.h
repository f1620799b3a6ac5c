// The first step of the sweep. It rounds crossings to the grid, and bends each line through all ends and crossings
// whose squares it passes. After that, no two pieces cross, and none runs through a point.
#pragma once

#include <vector>

#include "sweep/Grid.h"

namespace Sweep {

struct Piece {
  std::uint32_t upper, lower;  // numbers of its points
  int weight;                  // the lines that run down it, less those that run up; never 0
};

struct Arrangement {
  std::vector<GridPoint> points{};      // sorted
  std::vector<Piece> pieces{};          // sorted by their upper points
  std::vector<std::uint32_t> strips{};  // the first point of each part that can be swept at the same time as others
  std::vector<Piece> acrossStrips{};    // the pieces that end in another strip than they begin
};

// Count: two lines that run against each other cancel out, and all others form loops; a place where nothing begins is
// no point. Ignored: each line counts, whichever way it runs. Numbered: each line is there once, and its pieces have its
// number as their weight.
enum class Directions { Count, Ignored, Numbered };
Arrangement Snap(std::vector<GridLine> lines, Directions directions = Directions::Count);

}  // namespace Sweep
