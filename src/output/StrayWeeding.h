// Weeding lines lie around the artwork that they were laid for. When that changes, they may run through it,
// or lie in what was drawn over them.
#pragma once

#include <set>
#include <vector>

class CZR_VyrnObject;
class CZR_VyrnPath;

struct StrayWeeding {
  std::set<const CZR_VyrnPath*> lines{};
  std::vector<const CZR_VyrnObject*> crossed{};  // by them
};
StrayWeeding ZR_FindStrayWeeding(const std::vector<CZR_VyrnObject*>& objects);
