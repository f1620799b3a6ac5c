// Outlines by way of the sweep, which grows them as older designs expect of their shadows.
#pragma once

#include "pathops/Inputs.h"
#include "sweep/Shape.h"

// What the object's own sub-paths fill, grown by the distance (units; 0: as it is), as a shape of straight segments.
// Blackouts lose their holes first. Null: nothing is left, or it has failed.
ObjectPtr ZR_SweptOutline(const CZR_VyrnObject& object, double distance = 0, Sweep::Join join = Sweep::Join::Bevel);
