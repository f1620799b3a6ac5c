// Weeding lines lie around the artwork that they were laid for. When that changes, they may run through it,
// or lie in what was drawn over them.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

// Replaces objects that have such lines by copies without them. The copies are added to `made`.
void ZR_LeaveOutStrayWeeding(std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made);
