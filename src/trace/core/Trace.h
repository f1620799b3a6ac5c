// The one tracer: pixels become ink, and ink becomes smooth closed paths.
#pragma once

#include "trace/core/BitPlane.h"
#include "trace/core/TraceOptions.h"

class CZR_Image;
class CZR_VyrnPathList;
class CZR_VyrnProgress;
struct CZR_Rect;

// A pixel is ink if the mean of its red, green and blue, or its single byte, is at most `level`; alpha is ignored. A
// crop's corner lies at 0, 0 of the result, and there is paper beyond the picture. Null: the whole picture.
BitPlane ZR_InkOf(const CZR_Image& image, int level = 127, const CZR_Rect* crop = nullptr);
// Adds ink where a picture of 8 bits a pixel has the byte `index`. The plane lies at the crop's top left corner.
void ZR_AddInkOfIndex(BitPlane& plane, const CZR_Image& image, int index, const CZR_Rect& crop);

// Adds closed paths, a unit a pixel, y downward. Holes follow their outline, and run the other way round. False: it was
// cancelled, or there was no memory, and nothing was added.
bool ZR_Trace(const BitPlane& ink, CZR_VyrnPathList& into, const TraceOptions& options = {},
              const CZR_VyrnProgress* progress = nullptr);
