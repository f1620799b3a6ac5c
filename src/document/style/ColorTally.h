// How many objects are filled with each plain colour.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "core/color/Color.h"

class CZR_VyrnDocument;
class CZR_VyrnObject;

using ColorTally = std::map<unsigned, std::int64_t>;  // by packed colour

// Adds the object, or what it holds: all of a page are counted by its root.
void ZR_CountObjectColors(const CZR_VyrnObject& object, ColorTally& tally);

std::vector<CZR_Color> ZR_ListColors(
    const CZR_VyrnDocument& document);  // of fills and strokes, the most frequent first
