// What lines divide the plane into, whoever has drawn them: outlines, or single lines that meet.
#pragma once

#include <span>
#include <vector>

#include "sweep/Path.h"

namespace Sweep {

struct Face {
  Path::Polyline outline{};
  std::vector<Path::Polyline> openings{};  // outlines of what lies in it
  std::size_t depth = 0;                   // in how many others it lies
  friend bool operator==(const Face&, const Face&) = default;
};

// Lines that are nearer than half a step meet; what is nowhere wider than two steps is no face. One that touches
// another at a single point lies beside it, or in it.
std::vector<Face> FindFaces(std::span<const Path::Polyline> lines, double step);

}  // namespace Sweep
