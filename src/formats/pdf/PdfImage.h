// Images with their soft masks. Profiles and masks of other kinds do not change the pixels.
#pragma once

#include "formats/pdf/PDFParser_ColorSpace.h"
#include "raster/Picture.h"

namespace pdf {

// Null: it is of a kind that is not read, damaged, or too large. In white, only its alpha is left of it. A mask that
// cannot be read is counted.
PicturePtr ReadImage(const Object& image, bool inWhite, ColorSpaces& spaces, Budget& budget, long& leftOut);

// One that lets a colour through. Null: as above.
PicturePtr ReadStencil(const Object& mask, const CZR_Color& color, Budget& budget);

}  // namespace pdf
