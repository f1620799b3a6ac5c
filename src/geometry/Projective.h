// A box seen in perspective.
#pragma once

#include <array>
#include <optional>

#include "geometry/Matrix.h"

using Quadrilateral = std::array<Point, 4>;  // from the top left corner on clockwise

constexpr Quadrilateral ZR_CornersOf(const CZR_DoubleRect& box) {
  return {{{box.left, box.top}, {box.right, box.top}, {box.right, box.bottom}, {box.left, box.bottom}}};
}

// For ZR_PerspectiveMapPoint. `used` is the area whose points will be mapped, the box at least. None: the box is flat,
// the corners are not convex, or they are so nearly not that some of the area would come near the horizon.
std::optional<CZR_Matrix> ZR_MapBoxOnto(const CZR_DoubleRect& box, const Quadrilateral& corners,
                                        const CZR_DoubleRect& used);
