// Which nodes there is anything to convert at.
#pragma once

#include "geometry/VyrnPath.h"

// False: the node has that type already, with the handles that belong to it, or cannot have any.
bool ZR_IsToConvert(const CZR_VyrnPath& path, const CZR_VyrnPathPoint& node, NodeType type);
