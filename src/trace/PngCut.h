// Imports a picture with a contour around all that is not transparent.
#pragma once

#include "core/files/Path.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnProgress;

// Gives a group of the picture, to be printed, and the contour, to be cut; or only the contour, in black. A picture
// without a contour is not grouped. Null: it could not be read.
ObjectPtr ZR_ImportPngCut(const CZR_Path& file, bool withPicture, const CZR_VyrnProgress* progress = nullptr);
