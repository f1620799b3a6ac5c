// Where areas all but touch: parts that were put together by hand or by numbers, and corners that were rounded apart.
#pragma once

#include <span>

#include "sweep/Shape.h"

namespace Sweep {

// Patches over the slits of a clean shape that are nowhere wider than that many steps of its grid and have different
// areas on their two sides; to be added to the shape, and swept with Positive. A slit within one area stays. The areas
// are clean, too, and the shape is what they fill together.
Shape FindSlits(const Shape& united, std::span<const Shape> areas, double width);

}  // namespace Sweep
