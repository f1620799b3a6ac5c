// Lines that lie on others, wholly or for a part of their way, as drawings have them whose maker has put colour, light
// and shadow on one outline. Farther apart than the distance, they are two lines.
#pragma once

#include <optional>
#include <span>

#include "geometry/Segments.h"

using OwnParts = std::vector<OutlineSegments>;

// Gives the parts that are left of each path if a line which several of them share stays in only one. None: the path
// stays whole. Closed paths and long ones rather keep the line than others. Lines that are shared only for a short way
// do not count.
std::vector<std::optional<OwnParts>> ZR_FindOwnParts(std::span<const CZR_VyrnPath* const> paths, double distance);

// For each path, whether one before it runs along the same line, wherever that begins, whichever way it goes, and
// whatever nodes it has.
std::vector<bool> ZR_FindRepeated(std::span<const CZR_VyrnPath* const> paths, double distance);
