// Shadings along a line and between two circles.
#pragma once

#include "formats/pdf/PDFParser_ColorSpace.h"
#include "formats/postscript/ShadingFunction.h"

namespace pdf {

// Without a function: it is of another type, or damaged. The spaces and the budget must outlast it.
Shading ReadShading(const Object& shading, ColorSpaces& spaces, Budget& budget);

}  // namespace pdf
