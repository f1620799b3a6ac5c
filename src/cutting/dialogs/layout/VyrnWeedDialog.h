// The window in which weeding lines are laid through a border around the artwork.
#pragma once

#include "core/Unit.h"
#include "document/objects/VyrnObjectWeedBox.h"

// The box was built around these objects. False: cancelled.
bool ZR_LayWeedingLines(std::span<const CZR_VyrnObject* const> objects, Unit unit, CZR_VyrnObjectWeedBox& box);
