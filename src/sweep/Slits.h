// Closes slits between areas that nearly touch, as when parts were put together by hand, or rounding has moved corners.
#pragma once

#include <span>

#include "sweep/Layers.h"

namespace Sweep {

// Gives patches over the slits of the clean shape `united` that are nowhere wider than `width` (steps of the grid), and
// have different areas on their two sides. Add them to the shape, and sweep with Positive. Slits within one area stay.
// The areas must be clean, too, and fill the shape together.
Shape FindSlits(const Shape& united, std::span<const Shape> areas, double width);
// Gives patches over the slivers of number `own` of the areas that are seen: where it is narrower than `width` between
// the edges of two areas, for at least such a length, or narrower than `gap` between two covers. All in steps.
Shape FindSlivers(const SeenArea& seen, std::uint32_t own, double width, double length, double gap);

}  // namespace Sweep
