// Which objects hang together.
#pragma once

#include "pathops/Booleans.h"

inline constexpr double kMeetingGap = kJoinedGap + 0.02;  // corners are rounded when they are united

// Sets of objects whose areas or outlines meet, directly or through others, as rising indices; each object is in one.
// What is closer than `reach` meets.
std::vector<std::vector<std::size_t>> ZR_FindOverlapClusters(std::span<CZR_VyrnObject* const> objects,
                                                             double reach = kMeetingGap);
