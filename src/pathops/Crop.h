// What lies in a rectangle.
#pragma once

#include <optional>

#include "pathops/Inputs.h"

// Gives what lies in the rectangle, with the object's look, tool and preset. Null: nothing does, or it has failed. Not
// closed: one shape with the parts of its outline. Closed: one shape when all of it is inside, else a folder with the
// areas, which end along the rectangle.
ObjectPtr ZR_Crop(const CZR_VyrnObject& object, const CZR_DoubleRect& units, bool closed);
// Gives the parts of the outline that lie in the rectangle or on its edge. None: all of it does, and the object can
// stay as it is.
std::optional<ObjectPtr> ZR_CropIfBeyond(const CZR_VyrnObject& object, const CZR_DoubleRect& units);
// For those who make parts in other ways: the part gets the object's tool, preset and way of cutting.
void ZR_CutAsPartOf(const CZR_VyrnObject& object, CZR_VyrnObject& part);
void ZR_TakePlaceOf(const CZR_VyrnObject& object, CZR_VyrnObject& part);  // in a job: its look and order, too
// Each node of a pierced path is a hole to be made. Adds those that are inside, as one path.
void ZR_AddHolesInside(const CZR_VyrnPath& pierced, const std::function<bool(Point)>& isInside,
                       CZR_VyrnPathList& paths);

// Crops the objects themselves: what is outside is deleted, a text that crosses the edge becomes a group, and a picture
// loses pixels. Gives the number of objects whose boxes meet the rectangle; with 0, nothing has changed.
std::size_t ZR_Chop(ObjectSpan objects, const CZR_DoubleRect& inches);
