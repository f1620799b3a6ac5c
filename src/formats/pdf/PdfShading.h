// Reads shadings along a line, or between two circles.
#pragma once

#include "formats/pdf/PDFParser_ColorSpace.h"
#include "formats/postscript/ShadingFunction.h"

namespace pdf {

// If it is of another type, or damaged, it has no function. `spaces` and `budget` must outlast it.
Shading ReadShading(const Object& shading, ColorSpaces& spaces, Budget& budget);

}  // namespace pdf
