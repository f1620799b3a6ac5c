// Weeding lines lie around the artwork that they were laid for. When that changes, they may run through it,
// or lie in what was drawn over them.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

// Copies without such lines take the places of what has some, and are added to `made`.
void ZR_LeaveOutStrayWeeding(std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made);
