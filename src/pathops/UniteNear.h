// The union of what is made of many objects and lies over its neighbours, as shadows and solids do.
#pragma once

#include <functional>

#include "pathops/Inputs.h"

// All nodes are kept. `make` is called on several threads; null, and so is the result: it has failed.
ObjectPtr ZR_UniteNear(ObjectSpan objects, const std::function<ObjectPtr(const CZR_VyrnObject& object)>& make);
void ZR_SimplifyUnion(CZR_VyrnObject& shape);  // into what ZR_Unite makes that simplifies
