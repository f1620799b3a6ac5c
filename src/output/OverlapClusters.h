// Which objects hang together.
#pragma once

class CZR_VyrnObject;

// Sets of objects whose areas or outlines meet, directly or through others, as rising indices; each object is in one.
std::vector<std::vector<std::size_t>> ZR_FindOverlapClusters(std::span<CZR_VyrnObject* const> objects);
