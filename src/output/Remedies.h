// What a drawing has that the cutter does not reach.
#pragma once

#include <span>

#include "document/cut/Doubts.h"

namespace Text {
inline constexpr TextId kOpenAtEdge{31210};
}

// What crosses the edge of the cutter's reach is only told.
Doubt ZR_DoubtOpenAtEdge(std::span<const CZR_VyrnObject* const> crossing);
