// The edges of a filled area.
#pragma once

#include "formats/craft/dxf/DxfTags.h"

struct DxfVertex {
  Point at{};
  double bulge = 0;  // of the way to the next: the tangent of a quarter of its angle
};

std::vector<std::vector<DxfVertex>> ZR_ReadHatch(const DxfRecord& hatch);  // closed; holes lie inside others
