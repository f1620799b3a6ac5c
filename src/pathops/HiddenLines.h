// Lines that other shapes hide in part, as a hatching is hidden by the house that stands on it.
#pragma once

#include "pathops/Inputs.h"

// Of objects that are cut, those without a fill that run on under a filled one. They have their places in the page's
// order. What such a shape hides as a whole is a hole, or a fold.
ObjectList ZR_FindPartlyHiddenLines(ObjectSpan objects);
