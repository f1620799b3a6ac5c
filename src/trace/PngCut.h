// The line that a picture is cut along. A PNG comes with one around all that is not transparent; a trace replaces it.
#pragma once

#include "core/files/Path.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnPage;
class CZR_VyrnProgress;

// Gives a group of the picture, to be printed, and the contour, to be cut; or only the contour, in black. A picture
// without a contour is not grouped. Null: it could not be read.
ObjectPtr ZR_ImportPngCut(const CZR_Path& file, bool withPicture, const CZR_VyrnProgress* progress = nullptr);

// Gives the group that a picture and its cut line are. Null: it has no such line.
CZR_VyrnObject* ZR_FindPicturesPair(const CZR_VyrnObject& picture);
// From now on the picture is only printed. The caller has an edit open.
void ZR_TakeCutFromPicture(CZR_VyrnPage& page, const CZR_VyrnObject& picture);
// What is selected takes the place of the picture, and of what crops it alone, also among the layers. One of which only
// a part was taken is hidden, as its other parts may be wanted, too.
void ZR_ReplacePicture(CZR_VyrnPage& page, CZR_VyrnObject& picture, bool isPart);
