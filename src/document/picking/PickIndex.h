// Finds the objects of a page by place. The index is made again when it is asked after a change of the page.
#pragma once

#include <cstdint>
#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObject;

class PickIndex {
 public:
  // Gives the visible, unlocked objects whose boxes touch the area (units), from the front. A folder stands for its
  // objects, a group for itself.
  std::vector<CZR_VyrnObject*> FindInArea(const CZR_VyrnObject& root, const CZR_DoubleRect& area);

 private:
  struct Entry {
    CZR_DoubleRect box;
    CZR_VyrnObject* object;
    std::uint32_t order;  // 0 is the front
  };
  void Build(const CZR_VyrnObject& root);
  void AddObjects(const CZR_VyrnObject& container);
  void Search(const CZR_DoubleRect& area, std::size_t level, std::size_t first, std::vector<const Entry*>& found) const;

  std::uint64_t m_stamp = 0;  // the root's, when the index was made
  std::vector<Entry> m_entries;
  std::vector<std::vector<CZR_DoubleRect>> m_levels;  // boxes around 16 entries each, then around 16 such boxes
};
