// Holes, slots and fold lines go where their plate goes, also when a design is taken apart.
#pragma once

#include <optional>

#include "pathops/Inputs.h"

using Holders = std::vector<std::optional<std::size_t>>;  // for each object the one that it moves with, by its number

// Of the parts of designs that are taken apart, or of whole designs.
Holders ZR_FindHolders(const ObjectList& objects, bool areTakenApart);
