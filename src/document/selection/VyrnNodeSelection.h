// The selected nodes of the selected objects, and what is done to them.
//
// Nodes are moved where they are seen: bake the matrices of their objects first (CZR_VyrnObject::ApplyMatrix). Those
// that are no longer in the outline of an object on a page are forgotten, whoever has changed it.
#pragma once

#include <cstdint>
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
  void DropControlPoints();  // their anchors stay selected
  void Clear();
  template <class Leaves>
  void ForgetObjects(Leaves leaves) {  // those for which it holds
    ForgetLostNodes();
    for (const Entry& entry : m_entries) entry.anchor->selected = !leaves(*entry.object);
    std::erase_if(m_entries, [](const Entry& entry) { return !entry.anchor->selected; });
  }
  const std::vector<Entry>& GetEntries() const;
  std::size_t GetCount() const { return GetEntries().size(); }
  std::vector<CZR_VyrnObject*> GetObjects() const;  // each once

  // Editing. How many have changed, where it is a number.
  std::size_t SetNodeType(NodeType type);
  std::size_t MakeCusp();
  void MoveNodes(double dx, double dy);  // inches
  bool BreakAtNode();                    // false: not one node, or its path cannot be broken there
  struct Deleted {
    std::vector<CZR_VyrnObject*> emptied;  // objects without an outline now: for the caller to delete
    std::vector<Entry> left;               // of each sub-path that has lost some, its last node
  };
  Deleted DeleteNodes();  // sub-paths go when a single node is left of them

 private:
  void ForgetLostNodes() const;
  template <class Edit>
  std::size_t CountEdited(Edit edit);

  mutable std::vector<Entry> m_entries;  // in the order of picking
  mutable std::uint64_t m_checked = 0;   // the last change of any document when they were all there
};
