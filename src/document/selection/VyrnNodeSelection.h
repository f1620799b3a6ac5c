// The selected nodes of the selected objects, and what is done to them.
//
// Nodes are moved where they are seen, so the matrices of their objects must be baked first
// (CZR_VyrnObject::ApplyMatrix). Nodes that are no longer in an outline on a page are forgotten,
// whoever has removed them.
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
    CZR_VyrnPathPoint* controlPoint;  // the handle through which the anchor was picked; null: none
    CZR_VyrnPath* path;
  };

  CZR_VyrnNodeSelection() = default;
  CZR_VyrnNodeSelection(const CZR_VyrnNodeSelection&) = delete;
  CZR_VyrnNodeSelection& operator=(const CZR_VyrnNodeSelection&) = delete;

  // A handle selects its anchor. Anchors have their selected mark exactly while they are listed.
  void AddNode(CZR_VyrnObject& object, CZR_VyrnPathPoint& node, NodePick how);
  void DropControlPoints();  // forgets through which handles anchors were picked; these stay selected
  void Clear();
  template <class Leaves>
  void ForgetObjects(Leaves leaves) {  // those for which `leaves` is true
    ForgetLostNodes();
    for (const Entry& entry : m_entries) entry.anchor->selected = !leaves(*entry.object);
    std::erase_if(m_entries, [](const Entry& entry) { return !entry.anchor->selected; });
  }
  const std::vector<Entry>& GetEntries() const;
  std::size_t GetCount() const { return GetEntries().size(); }
  std::vector<CZR_VyrnObject*> GetObjects() const;  // each object once

  // Editing. A number that is returned is that of the changed nodes.
  std::size_t SetNodeType(NodeType type);  // adds or moves their handles, as the type wants it
  std::size_t MakeCusp();                  // leaves all handles in place: from now on, each moves by itself
  void MoveNodes(double dx, double dy);    // inches
  bool BreakAtNode();                      // false: not just one node is selected, or its path cannot be broken there
  struct Deleted {
    std::vector<CZR_VyrnObject*> emptied;  // objects that now have no outline: the caller deletes them
    std::vector<Entry> left;               // the last node of each sub-path that has lost some
  };
  Deleted DeleteNodes();  // a sub-path with a single node left is deleted, too

 private:
  void ForgetLostNodes() const;  // comes before any look at the entries: until then, they may point to deleted nodes
  template <class Edit>
  std::size_t CountEdited(Edit edit);

  mutable std::vector<Entry> m_entries;  // in the order in which they were picked
  mutable std::uint64_t m_checked = 0;   // the last change of any document when all entries were still found
};
