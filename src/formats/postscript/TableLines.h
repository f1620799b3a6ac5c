// Word processors paint the lines of a table as thin areas, a piece for each side of a cell. Here they become lines, so
// that labels are cut apart once, and not along both sides of each line.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

void ZR_JoinTableLines(std::vector<ObjectPtr>& objects);
