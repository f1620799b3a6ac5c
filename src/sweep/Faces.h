// Finds the faces into which lines divide the plane, whether they are outlines or single lines that meet.
#pragma once

#include <span>
#include <vector>

#include "sweep/Path.h"

namespace Sweep {

struct Face {
  Path::Polyline outline{};
  std::vector<Path::Polyline> openings{};  // outlines of faces inside it
  std::size_t depth = 0;                   // the number of faces around it
  friend bool operator==(const Face&, const Face&) = default;
};

// Lines that are less than half a step apart meet. Areas that are nowhere wider than two steps are no faces. A face
// that touches another at a single point lies beside it, or in it.
std::vector<Face> FindFaces(std::span<const Path::Polyline> lines, double step);

}  // namespace Sweep
