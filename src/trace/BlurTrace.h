// A soft, rounded silhouette of objects.
#pragma once

#include "document/objects/ObjectPtr.h"

// A black shape without a stroke that lies over them, a little larger. Null: nothing came of it.
ObjectPtr ZR_BlurTrace(std::span<const CZR_VyrnObject* const> objects);
