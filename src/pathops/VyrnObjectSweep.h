// Outlines grown by the sweep, with corners that are cut off: so are the shadows of letters in Cricut's designs. All
// others come from Offset.h.
#pragma once

#include "pathops/Inputs.h"
#include "sweep/Shape.h"

// What the object's own sub-paths fill, grown by the distance (units; 0: as it is), as a shape of straight segments.
// An object whose style is Blackout, which is shown without its holes, loses them first. Null: nothing is left, or it
// has failed.
ObjectPtr ZR_SweptOutline(const CZR_VyrnObject& object, double distance = 0, Sweep::Join join = Sweep::Join::Bevel);
