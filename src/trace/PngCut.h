// A picture with a contour around what is not transparent in it.
#pragma once

#include "core/files/Path.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnProgress;

// A group of the picture, to be printed, and the contour, to be cut; or the contour alone, in black. A picture that
// has no contour comes by itself. Null: nothing came of it.
ObjectPtr ZR_ImportPngCut(const CZR_Path& file, bool withPicture, const CZR_VyrnProgress* progress = nullptr);
