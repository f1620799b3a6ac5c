// In which order films are laid on each other. Where two edges must meet, people do not lay them without a gap.
#pragma once

#include "cutting/jobs/CutGroups.h"

// Puts each color after those on which most of its shapes lie, and which go on under it. An outline without a fill comes
// out as a whole piece: all that it is drawn around comes after it. Two colors stay in their order if one has a
// see-through spot on the other, which would vanish under the later film, or where nothing decides.
void ZR_PutAsLaid(std::vector<CUT_COLOR_GROUP>& films);

// Lists the pairs of colors that must stay in their order, as above. The later one comes first in each.
std::vector<std::pair<std::size_t, std::size_t>> ZR_ListFixed(const std::vector<CUT_COLOR_GROUP>& films);
