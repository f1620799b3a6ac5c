// What lies in a rectangle.
#pragma once

#include <optional>

#include "pathops/Inputs.h"

// With the object's look, tool and preset. Null: nothing of it lies inside, or it has failed.
// Not closed: one shape with the parts of its outline. Closed: one shape when all of it is inside, else a folder with
// the areas, which end along the rectangle.
ObjectPtr ZR_Crop(const CZR_VyrnObject& object, const CZR_DoubleRect& units, bool closed);
// The parts of its outline, where not all of that lies inside; what is on the edge does. None: it stays as it is.
std::optional<ObjectPtr> ZR_CropIfBeyond(const CZR_VyrnObject& object, const CZR_DoubleRect& units);
// For those who make parts in other ways.
void ZR_CutAsPartOf(const CZR_VyrnObject& object, CZR_VyrnObject& part);
void ZR_TakePlaceOf(const CZR_VyrnObject& object, CZR_VyrnObject& part);  // in a job: its look and order, too
void ZR_AddHolesInside(const CZR_VyrnPath& pierced, const std::function<bool(Point)>& isInside,
                       CZR_VyrnPathList& paths);

// In their place: what is outside is deleted, a text that crosses the edge becomes a group, and a picture loses pixels.
// Gives the number of objects whose boxes meet the rectangle; with 0, nothing has changed.
std::size_t ZR_Chop(ObjectSpan objects, const CZR_DoubleRect& inches);
