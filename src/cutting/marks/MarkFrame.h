// Where the marks of a page lie.
#pragma once

#include "cutting/marks/VyrnRegMarks.h"

// Inches. None: they go around the artwork, and there is none.
std::optional<Corners> ZR_FindMarkCorners(CZR_VyrnPage& page, const MarkValues& values, const MarkSetting& setting);
