// The first step of the sweep. Crossings are rounded to the grid, and each line is bent through every end and crossing
// whose square it passes: after that, no two pieces cross, and none runs through a point.
#pragma once

#include <vector>

#include "sweep/Grid.h"

namespace Sweep {

struct Piece {
  std::uint32_t upper, lower;  // points
  int weight;                  // lines that run down it, less those that run up; never 0
};

struct Arrangement {
  std::vector<GridPoint> points{};      // in their order
  std::vector<Piece> pieces{};          // by their upper points
  std::vector<std::uint32_t> strips{};  // the first points of parts that can be swept at once
  std::vector<Piece> acrossStrips{};    // those of the pieces that end in another strip
};

// Ignored: each line counts, whichever way it runs. Else two that run against each other are none, and they form loops.
// Where nothing begins, there is no point.
enum class Directions { Count, Ignored };
Arrangement Snap(std::vector<GridLine> lines, Directions directions = Directions::Count);

}  // namespace Sweep
