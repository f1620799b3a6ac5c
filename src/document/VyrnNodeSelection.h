// The selected nodes of the selected objects.
#pragma once

#include <vector>

#include "core/Flags.h"
#include "geometry/VyrnPath.h"

class CZR_VyrnObject;

enum class NodePick : unsigned { None = 0, Toggle = 1, AnchorsOnly = 2 };

class CZR_VyrnNodeSelection {
 public:
  struct Entry {
    CZR_VyrnObject* object;
    CZR_VyrnPathPoint* anchor;
    CZR_VyrnPathPoint* controlPoint;  // through which it was picked; null: the anchor itself
    CZR_VyrnPath* path;
  };

  CZR_VyrnNodeSelection() = default;
  CZR_VyrnNodeSelection(const CZR_VyrnNodeSelection&) = delete;
  CZR_VyrnNodeSelection& operator=(const CZR_VyrnNodeSelection&) = delete;

  // A control point selects its anchor. The anchors listed have their selected mark, and only they.
  void AddNode(CZR_VyrnObject& object, CZR_VyrnPathPoint& node, NodePick how);
  void Clear();
  template <class Leaves>
  void ForgetObjects(Leaves leaves) {  // those for which it holds
    std::erase_if(m_entries, [&](const Entry& entry) { return leaves(*entry.object); });
  }
  const std::vector<Entry>& GetEntries() const { return m_entries; }
  std::size_t GetCount() const { return m_entries.size(); }

 private:
  std::vector<Entry> m_entries;  // in the order of picking
};
