// The union of many shapes that lie over their neighbours, as shadows and solids do.
#pragma once

#include "pathops/Inputs.h"

// As ZR_Unite does it, but neighbours first: most of their lines are gone before the others are looked at. All nodes
// are kept, until the second makes of it what ZR_Unite would make that simplifies.
ObjectPtr ZR_UniteNear(std::vector<ObjectPtr> shapes);
void ZR_SimplifyUnion(CZR_VyrnObject& shape);
