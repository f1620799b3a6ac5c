// Lines that run along others for a part of their way.
#pragma once

#include <optional>
#include <span>

#include "geometry/Segments.h"

using OwnParts = std::vector<OutlineSegments>;

// For each path, what is left of it when each line is there once; none: it stays whole. Closed paths and long ones are
// rather kept than others. Farther apart than the distance, they are two lines; a short common stretch is none.
std::vector<std::optional<OwnParts>> ZR_FindOwnParts(std::span<const CZR_VyrnPath* const> paths, double distance);
