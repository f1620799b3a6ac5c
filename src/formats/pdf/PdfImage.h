// Reads images with their soft masks. Colour profiles, and other masks, have no effect on the pixels.
#pragma once

#include "formats/pdf/PDFParser_ColorSpace.h"
#include "raster/Picture.h"

namespace pdf {

// Null: the image is of an unsupported kind, damaged, or too large. With inWhite only its alpha is used. A mask that
// cannot be read is added to `leftOut`.
PicturePtr ReadImage(const Object& image, bool inWhite, ColorSpaces& spaces, Budget& budget, long& leftOut);

// Reads a stencil, which paints a colour through its holes. Null: as for ReadImage.
PicturePtr ReadStencil(const Object& mask, const CZR_Color& color, Budget& budget);

}  // namespace pdf
