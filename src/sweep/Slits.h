// Closes slits between areas that nearly touch, as when parts were put together by hand, or rounding has moved corners.
#pragma once

#include <span>

#include "sweep/Shape.h"

namespace Sweep {

// Gives patches over the slits of the clean shape `united` that are nowhere wider than `width` (steps of the grid), and
// have different areas on their two sides. Add them to the shape, and sweep with Positive. Slits within one area stay.
// The areas must be clean, too, and fill the shape together.
Shape FindSlits(const Shape& united, std::span<const Shape> areas, double width);
// Where a clean area is narrower than `width` for at least such a length. All in steps.
std::vector<CZR_DoubleRect> FindNarrowParts(const Shape& area, double width, double length);

}  // namespace Sweep
