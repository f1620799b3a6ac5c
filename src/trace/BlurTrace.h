// A soft, rounded silhouette of objects, around which the Shadow Layer dialog can lay its shadow.
#pragma once

#include "document/objects/ObjectPtr.h"

// Gives a black shape without a stroke, which lies over the objects and is a little larger. Null: nothing was found.
ObjectPtr ZR_BlurTrace(std::span<const CZR_VyrnObject* const> objects);
