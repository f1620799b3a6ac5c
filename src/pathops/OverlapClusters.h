// Which objects hang together.
#pragma once

#include "pathops/Booleans.h"

inline constexpr double kMeetingGap = kJoinedGap + 0.02;  // corners are rounded when they are united

using AlikeTest = bool (*)(const CZR_VyrnObject& a, const CZR_VyrnObject& b);

// Sets of objects whose areas or outlines meet, directly or through others, as rising indices; each object is in one.
// What is closer than `reach` meets, and only objects that are alike hang together. The sets are in the order of their
// first objects.
std::vector<std::vector<std::size_t>> ZR_FindOverlapClusters(std::span<CZR_VyrnObject* const> objects,
                                                             double reach = kMeetingGap, AlikeTest areAlike = nullptr);
// Letters of one text that look alike and are cut alike: a word in a joined script is one piece.
bool ZR_AreAlikeLetters(const CZR_VyrnObject& a, const CZR_VyrnObject& b);
