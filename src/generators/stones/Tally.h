// How many stones a design needs. What a clip hides takes none.
#pragma once

class CZR_VyrnObject;

// By colour, packed as 0x00BBGGRR, then by size in millimetres.
using CZR_VyrnRhinestoneTally = std::map<unsigned, std::map<double, std::int64_t>>;

void ZR_TallyStones(const CZR_VyrnObject& root, CZR_VyrnRhinestoneTally& tally);  // adds those of all in it
std::int64_t ZR_CountStones(std::span<CZR_VyrnObject* const> objects);
