// Counts the stones that a design needs, without those that a clipping group hides.
#pragma once

class CZR_VyrnObject;

// The keys are the colour, packed as 0x00BBGGRR, and the size in millimetres.
using CZR_VyrnRhinestoneTally = std::map<unsigned, std::map<double, std::int64_t>>;

void ZR_TallyStones(const CZR_VyrnObject& root, CZR_VyrnRhinestoneTally& tally);  // adds those of all objects in it
std::int64_t ZR_CountStones(std::span<CZR_VyrnObject* const> objects);
