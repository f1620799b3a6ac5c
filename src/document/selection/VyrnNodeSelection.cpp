#include "document/selection/VyrnNodeSelection.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "document/Change.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

CZR_VyrnPathPoint* AnchorOf(CZR_VyrnPathPoint& node) {
  if (node.IsAnchor()) return &node;
  for (CZR_VyrnPathPoint* neighbour : {node.GetNext(), node.GetPrevious()}) {
    if (neighbour && neighbour->IsAnchor()) return neighbour;
  }
  return nullptr;
}

// A closed path has two nodes at the place where it starts and ends. Gives the other one; null: this node is elsewhere.
CZR_VyrnPathPoint* TwinOf(const CZR_VyrnPathPoint& anchor) {
  const CZR_VyrnPath& path = *anchor.GetPath();
  if (!path.IsClosed() || path.GetPointCount() < 2) return nullptr;
  return anchor.IsLast() ? path.GetFirstPoint() : anchor.IsFirst() ? path.GetLastPoint() : nullptr;
}

// Whether this is the first node of a closed path whose last one is selected, too: then the last one stands for both.
bool IsStoodFor(const CZR_VyrnPathPoint& anchor) {
  const CZR_VyrnPathPoint* const twin = anchor.IsFirst() ? TwinOf(anchor) : nullptr;
  return twin && twin->selected;
}

void Shift(CZR_VyrnPathPoint& node, Point by) {
  node.position = node.position + by;
  node.original = node.original + by;
}

void MoveAnchor(CZR_VyrnPathPoint& anchor, Point by) {
  for (CZR_VyrnPathPoint* node : {&anchor, TwinOf(anchor)}) {
    if (!node) continue;
    Shift(*node, by);
    for (CZR_VyrnPathPoint* handle : {node->GetIncomingHandle(), node->GetOutgoingHandle()})
      if (handle) Shift(*handle, by);
  }
  if (CZR_VyrnPathPoint* const twin = TwinOf(anchor)) twin->PlaceOn(anchor);
}

// The handle on the other side of a smooth or symmetric node turns with it.
void MoveHandle(CZR_VyrnPathPoint& handle, Point by) {
  Shift(handle, by);
  CZR_VyrnPathPoint* const anchor = AnchorOf(handle);
  if (!anchor) return;
  const bool keepsLength = anchor->GetNodeType() == NodeType::Smooth;
  if (!keepsLength && anchor->GetNodeType() != NodeType::Symmetric) return;
  // Where a closed path starts and ends, the opposite handle is that of the node's twin.
  const bool isIncoming = anchor->GetPrevious() == &handle;
  CZR_VyrnPathPoint* const twin = TwinOf(*anchor);
  const CZR_VyrnPathPoint& other = twin && (isIncoming ? anchor->IsLast() : anchor->IsFirst()) ? *twin : *anchor;
  CZR_VyrnPathPoint* const opposite = isIncoming ? other.GetOutgoingHandle() : other.GetIncomingHandle();
  const Point center = anchor->original;
  const double length = ZR_Distance(center, handle.original);
  if (!opposite || length == 0) return;  // on the node, a handle has no direction
  const double reach = keepsLength ? ZR_Distance(center, opposite->original) : length;
  opposite->Place(center + (center - handle.original) * (reach / length));
}

struct SelectedOfPath {
  CZR_VyrnObject* object;
  CZR_VyrnPath* path;
  std::vector<CZR_VyrnPathPoint*> anchors{};
};

// The selected anchors of each path, in the order in which they were picked.
std::vector<SelectedOfPath> SortByPath(std::span<const CZR_VyrnNodeSelection::Entry> entries) {
  std::vector<SelectedOfPath> paths;
  std::unordered_map<const CZR_VyrnPath*, std::size_t> places;
  for (const auto& [object, anchor, handle, path] : entries) {
    const auto [place, isNew] = places.try_emplace(path, paths.size());
    if (isNew) paths.push_back({object, path});
    paths[place->second].anchors.push_back(anchor);
  }
  return paths;
}

// Tells each list of paths once that it has changed: an object may have very many paths.
void TellLists(std::span<CZR_VyrnPath* const> changed) {
  std::unordered_set<CZR_VyrnPathList*> lists;
  for (const CZR_VyrnPath* path : changed)
    if (path->GetList()) lists.insert(path->GetList());
  for (CZR_VyrnPathList* list : lists) list->UpdateBoundsAndNotify();
}

std::unique_ptr<CZR_VyrnPath> CopyPart(std::span<CZR_VyrnPathPoint* const> nodes) {
  auto part = std::make_unique<CZR_VyrnPath>();
  for (const CZR_VyrnPathPoint* node : nodes)
    part->AddPoint(node->position, node->GetKind(), node->GetNodeType()).PlaceOn(*node);
  part->RecomputeBounds();
  return part;
}

bool Break(CZR_VyrnPath& path, CZR_VyrnPathPoint& anchor) {
  if (path.IsClosed()) {
    path.SetStartPoint(anchor);
    path.SetClosed(false);
    path.UpdateBoundsAndNotify();
    return true;
  }
  if (anchor.IsFirst() || anchor.IsLast()) return true;  // the path ends at this node already
  CZR_VyrnPathList* const list = path.GetList();
  if (!list) return false;
  const auto nodes = path.GetPoints();
  const std::size_t index = std::ranges::find(nodes, &anchor) - nodes.begin();
  list->AddPath(CopyPart(nodes.first(index + 1)));
  list->AddPath(CopyPart(nodes.subspan(index)));
  return list->RemovePath(path);
}

}  // namespace

// Entries may point to nodes that have been deleted, so they are compared with the nodes that the objects have now.
void CZR_VyrnNodeSelection::ForgetLostNodes() const {
  const bool hasChanged = std::exchange(m_checked, ZR_LastChange()) != ZR_LastChange();
  if (!hasChanged || m_entries.empty()) return;
  std::vector<const CZR_VyrnPathPoint*> found;
  for (const CZR_VyrnObject* object : GetObjects()) {
    const CZR_VyrnPathList &own = object->GetPathList(), &shown = object->GetRenderPathList(RenderFlags::Style);
    for (const auto& path : shown.GetPaths())
      std::ranges::copy_if(path->GetPoints(), std::back_inserter(found), &CZR_VyrnPathPoint::selected);
    if (&own == &shown) continue;
    // The object has got a shadow layer, which is shown in place of its own outline. Of that, nodes may still have the
    // mark that they are selected.
    for (const auto& path : own.GetPaths()) path->DeselectAllPoints();
  }
  // Nodes in the paths' order need no set, as when a million are picked at once.
  if (!std::ranges::equal(found, m_entries, {}, {}, &Entry::anchor)) {
    const std::unordered_set<const CZR_VyrnPathPoint*> all(found.begin(), found.end());
    std::erase_if(m_entries, [&all](const Entry& entry) { return !all.contains(entry.anchor); });
  }
  for (Entry& entry : m_entries) {
    entry.path = entry.anchor->GetPath();
    if (entry.controlPoint != entry.anchor->GetIncomingHandle() &&
        entry.controlPoint != entry.anchor->GetOutgoingHandle())
      entry.controlPoint = nullptr;
  }
}

const std::vector<CZR_VyrnNodeSelection::Entry>& CZR_VyrnNodeSelection::GetEntries() const {
  ForgetLostNodes();
  return m_entries;
}

void CZR_VyrnNodeSelection::AddNode(CZR_VyrnObject& object, CZR_VyrnPathPoint& node, NodePick how) {
  ForgetLostNodes();
  if (HasAny(how, NodePick::AnchorsOnly) && node.IsControlPoint()) return;
  const auto listed = node.selected ? std::ranges::find(m_entries, &node, &Entry::anchor) : m_entries.end();
  if (listed != m_entries.end()) {
    if (!HasAny(how, NodePick::Toggle)) return;
    node.selected = false;
    m_entries.erase(listed);
    return;
  }
  CZR_VyrnPathPoint* const anchor = AnchorOf(node);
  if (!anchor) return;
  // An anchor is listed once. If it is picked again by a handle, its entry names that handle.
  if (anchor->selected) std::erase_if(m_entries, [anchor](const Entry& entry) { return entry.anchor == anchor; });
  anchor->selected = true;
  m_entries.push_back({&object, anchor, node.IsAnchor() ? nullptr : &node, node.GetPath()});
}

void CZR_VyrnNodeSelection::DropControlPoints() {
  for (Entry& entry : m_entries) entry.controlPoint = nullptr;
}

void CZR_VyrnNodeSelection::Clear() {
  for (const Entry& entry : GetEntries()) entry.anchor->selected = false;
  m_entries.clear();
}

std::vector<CZR_VyrnObject*> CZR_VyrnNodeSelection::GetObjects() const {
  std::vector<CZR_VyrnObject*> objects;
  std::unordered_set<const CZR_VyrnObject*> known;
  for (const Entry& entry : GetEntries())
    if (known.insert(entry.object).second) objects.push_back(entry.object);
  return objects;
}

// Calls edit(path, its selected anchors) for each path, which gives the number of nodes that it has changed.
template <class Edit>
std::size_t CZR_VyrnNodeSelection::CountEdited(Edit edit) {
  std::size_t count = 0;
  std::vector<CZR_VyrnPath*> changed;
  std::unordered_set<CZR_VyrnObject*> objects;
  for (const auto& [object, path, anchors] : SortByPath(GetEntries())) {
    const std::size_t edited = edit(*path, anchors);
    if (edited == 0) continue;
    count += edited;
    changed.push_back(path);
    objects.insert(object);
  }
  TellLists(changed);
  for (CZR_VyrnObject* object : objects) object->SetModified();
  return count;
}

std::size_t CZR_VyrnNodeSelection::SetNodeType(NodeType type) {
  return CountEdited([type](CZR_VyrnPath& path, CZR_VyrnPath::Nodes nodes) { return path.ConvertNodes(nodes, type); });
}

std::size_t CZR_VyrnNodeSelection::MakeCusp() {
  return CountEdited([](CZR_VyrnPath& path, CZR_VyrnPath::Nodes nodes) { return path.ResetNodeTypes(nodes); });
}

void CZR_VyrnNodeSelection::MoveNodes(double dx, double dy) {
  const Point by = Point{dx, dy} * kUnitsPerInch;
  if (by == Point{}) return;
  std::vector<CZR_VyrnPath*> paths;
  // The first node of a closed path moves with the last one, so it is passed over if both are selected.
  for (const Entry& entry : GetEntries()) {
    if (entry.controlPoint)
      MoveHandle(*entry.controlPoint, by);
    else if (!IsStoodFor(*entry.anchor))
      MoveAnchor(*entry.anchor, by);
    paths.push_back(entry.path);
  }
  std::ranges::sort(paths);
  paths.erase(std::ranges::unique(paths).begin(), paths.end());
  for (CZR_VyrnPath* path : paths) path->RecomputeBounds();
  TellLists(paths);
  for (CZR_VyrnObject* object : GetObjects()) object->SetModified();
}

bool CZR_VyrnNodeSelection::BreakAtNode() {
  if (GetCount() != 1) return false;
  const Entry entry = m_entries.front();
  Clear();
  if (!Break(*entry.path, *entry.anchor)) return false;
  entry.object->SetModified();
  return true;
}

CZR_VyrnNodeSelection::Deleted CZR_VyrnNodeSelection::DeleteNodes() {
  const std::vector<CZR_VyrnObject*> objects = GetObjects();
  std::vector<Entry> entries = m_entries;
  // The first and last node of a closed path are one to the user. This asks which nodes are selected, so it comes
  // before Clear.
  std::erase_if(entries, [](const Entry& entry) { return IsStoodFor(*entry.anchor); });
  Clear();

  Deleted deleted;
  std::vector<CZR_VyrnPath*> changed;
  // Outlines that lose whole sub-paths, with these: they are removed all at once, since there may be very many.
  std::vector<std::pair<CZR_VyrnPathList*, CZR_VyrnObject*>> losing;
  std::unordered_map<CZR_VyrnPathList*, std::vector<CZR_VyrnPath*>> lost;
  for (const auto& [object, path, anchors] : SortByPath(entries)) {
    if (anchors.size() < path->GetNodeCount())
      path->DeleteNodes(anchors);
    else
      path->DeletePoints();
    if (!path->HasOneAnchorAtMost()) {
      path->RecomputeBounds();
      changed.push_back(path);
      deleted.left.push_back({object, path->GetLastPoint(), nullptr, path});
    } else if (CZR_VyrnPathList* const list = path->GetList()) {
      std::vector<CZR_VyrnPath*>& paths = lost[list];
      if (paths.empty()) losing.emplace_back(list, object);
      paths.push_back(path);
    }
  }
  for (const auto& [list, object] : losing) {
    list->RemovePaths(lost[list]);
    if (list->GetPaths().empty()) deleted.emptied.push_back(object);
  }
  TellLists(changed);
  for (CZR_VyrnObject* object : objects) object->SetModified();
  return deleted;
}
