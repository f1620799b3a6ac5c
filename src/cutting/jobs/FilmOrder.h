// In which order films are laid on each other. Where two edges must meet, people do not lay them without a gap.
#pragma once

#include "cutting/jobs/CutGroups.h"

// Puts each color after those on which most of its shapes lie, and which go on under it. Two colors stay in their order
// if one has a shape on the other that hides nothing: a see-through spot would vanish under the later film, and an
// outline without a fill would cover what it is around. So do those where nothing decides.
void ZR_PutAsLaid(std::vector<CUT_COLOR_GROUP>& films);

// Gives for each color the lowest place to which it may go: that of the last one before it with which it must stay in
// order, as above.
std::vector<std::size_t> ZR_FindLowestPlaces(const std::vector<CUT_COLOR_GROUP>& films);
