// Finds the objects of a page by place. It is made anew when it is asked after the page has changed.
#pragma once

#include <cstdint>
#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObject;

class PickIndex {
 public:
  // Visible, unlocked objects whose boxes touch the area (units), from the front. Folders are looked into, groups not.
  std::vector<CZR_VyrnObject*> FindInArea(const CZR_VyrnObject& root, const CZR_DoubleRect& area);

 private:
  struct Entry {
    CZR_DoubleRect box;
    CZR_VyrnObject* object;
    std::uint32_t order;  // 0 is the front
  };
  void Build(const CZR_VyrnObject& root);
  void AddObjects(const CZR_VyrnObject& container);

  std::uint64_t m_stamp = 0;  // of the root, when this was made
  std::vector<Entry> m_entries;
  std::vector<std::vector<CZR_DoubleRect>> m_levels;  // boxes of 16 entries, then of 16 such boxes
};
