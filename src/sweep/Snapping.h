// The first step of the sweep. It rounds crossings to the grid, and bends each line through all ends and crossings
// whose squares it passes. After that, no two pieces cross, and none runs through a point.
#pragma once

#include <vector>

#include "sweep/Grid.h"

namespace Sweep {

struct Piece {                 // of a line, from one point that it passes to the next
  std::uint32_t upper, lower;  // numbers of its points
  int weight;                  // Count: the lines that run down it, less those that run up; never 0
};

struct Arrangement {
  std::vector<GridPoint> points{};      // sorted
  std::vector<Piece> pieces{};          // sorted by their upper points
  std::vector<std::uint32_t> strips{};  // the first point of each part that can be swept at the same time as others
  std::vector<Piece> acrossStrips{};    // the pieces that end in another strip than they begin
};

// What becomes of pieces that lie on one another. Count: they are one, and those that run against each other cancel
// out. Ignored: they are one, whichever way they run. Numbered: all stay, and have the number of their line as their
// weight; no line may be given twice. Points are made where lines begin or cross: at the end of each line another one
// must begin, as in a loop.
enum class Directions { Count, Ignored, Numbered };
Arrangement Snap(std::vector<GridLine> lines, Directions directions = Directions::Count);

}  // namespace Sweep
