// How many objects are filled with each plain colour.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "core/color/Color.h"

class CZR_VyrnDocument;
class CZR_VyrnObject;

using ColorTally = std::map<unsigned, std::int64_t>;  // the key is the packed colour

// Adds the object, or all that it contains: for a page, give its root.
void ZR_CountObjectColors(const CZR_VyrnObject& object, ColorTally& tally);

std::vector<CZR_Color> ZR_ListColors(
    const CZR_VyrnDocument& document);  // of fills and strokes, the most frequent first
