/*
 * Lists the picked anchors, each with its object, its path and the handle it was picked through,
 * and keeps their selected marks in step with the list.
 */
#include "document/VyrnNodeSelection.h"

#include <algorithm>

// For a handle, the next node is tried before the previous one; null if neither is an anchor.
static CZR_VyrnPathPoint* AnchorOf(CZR_VyrnPathPoint& node) {
  if (node.IsAnchor()) return &node;
  for (CZR_VyrnPathPoint* neighbour : {node.GetNext(), node.GetPrevious()}) {
    if (neighbour && neighbour->IsAnchor()) return neighbour;
  }
  return nullptr;
}

void CZR_VyrnNodeSelection::AddNode(CZR_VyrnObject& object, CZR_VyrnPathPoint& node, NodePick how) {
  if (HasAny(how, NodePick::AnchorsOnly) && node.IsControlPoint()) return;
  // Only anchors are compared, so a handle is never found here, and Toggle doesn't take it out.
  const auto listed = std::ranges::find(m_entries, &node, &Entry::anchor);
  if (listed != m_entries.end()) {
    if (!HasAny(how, NodePick::Toggle)) return;
    node.selected = false;
    m_entries.erase(listed);
    return;
  }
  CZR_VyrnPathPoint* const anchor = AnchorOf(node);
  if (!anchor) return;
  // An anchor is listed once: picked again through a handle, it is that handle's from now on.
  std::erase_if(m_entries, [anchor](const Entry& entry) { return entry.anchor == anchor; });
  anchor->selected = true;
  m_entries.push_back({&object, anchor, node.IsAnchor() ? nullptr : &node, node.GetPath()});
}

void CZR_VyrnNodeSelection::Clear() {
  // Writes to the nodes, so they must still exist.
  for (const Entry& entry : m_entries) entry.anchor->selected = false;
  m_entries.clear();
}
