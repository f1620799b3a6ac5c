// The one tracer: pixels become ink, and ink becomes smooth closed paths.
#pragma once

#include "trace/core/BitPlane.h"
#include "trace/core/TraceOptions.h"

class CZR_Image;
class CZR_VyrnPathList;
class CZR_VyrnProgress;
struct CZR_Rect;

// Ink: the mean of red, green and blue, or the byte itself, is at most `level`; alpha plays no part. What is traced of
// a crop begins at 0, 0; beyond the picture it is paper. Null: all of the picture.
BitPlane ZR_InkOf(const CZR_Image& image, int level = 127, const CZR_Rect* crop = nullptr);
// Puts ink where a picture of 8 bits a pixel has that byte; the plane lies at the crop's top left corner.
void ZR_AddInkOfIndex(BitPlane& plane, const CZR_Image& image, int index, const CZR_Rect& crop);

// Adds closed paths, a pixel a unit, y downward; holes follow their outline and run against it. False, and nothing
// added: cancelled, or out of memory.
bool ZR_Trace(const BitPlane& ink, CZR_VyrnPathList& into, const TraceOptions& options = {},
              const CZR_VyrnProgress* progress = nullptr);
