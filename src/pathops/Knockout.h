// Layers that do not overlap: the front object is cut out of those behind it, and trimmed to them.
#pragma once

#include "pathops/Inputs.h"

// A folder with a group for each object of which something is left. The objects are given from the back; the gap, in
// inches, widens the holes, or below 0 shrinks the front. Null: fewer than two objects, nothing left, or it has failed.
ObjectPtr ZR_Knockout(ObjectSpan objects, double gap);
