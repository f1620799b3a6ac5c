// Objects that come to a page, move in its tree and go.
#include <algorithm>
#include <ranges>
#include <unordered_map>
#include <unordered_set>

#include "document/VyrnDocument.h"
#include "document/VyrnObjectList.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoAction.h"

CZR_VyrnObject* CZR_VyrnPage::AddObject(ObjectPtr object, AddFlags flags) {
  if (!object) return nullptr;
  if (HasAny(flags, AddFlags::LayerColor)) object->SetLayerColor(NextLayerColor());
  CZR_VyrnObject* const folder = HasAny(flags, AddFlags::ToSelectedFolder) ? m_selection.GetLastFolder() : nullptr;
  if (folder) folder->SetExpanded(true);
  return (folder ? folder : &m_root)->AddChild(std::move(object));
}

CZR_VyrnObject* CZR_VyrnPage::InsertObjectAt(ObjectPtr object, const CZR_VyrnObject& anchor, AddFlags flags) {
  CZR_VyrnObject* const parent = anchor.GetParent();
  if (!object || !parent) return nullptr;
  if (HasAny(flags, AddFlags::LayerColor)) object->SetLayerColor(NextLayerColor());
  const std::size_t index = std::max<std::size_t>(parent->IndexOfChild(anchor).value_or(0), 1) - 1;
  return parent->InsertChild(std::move(object), index);
}

CZR_VyrnObject* CZR_VyrnPage::DuplicateObject(const CZR_VyrnObject& object) {
  CZR_VyrnObject* const parent = object.GetParent();
  if (!parent) return nullptr;
  CZR_VyrnObject* const copy = parent->AddChild(object.Duplicate(DuplicateFlags::Geometry));
  parent->GetTopObject().UpdateTransform();
  copy->RebuildEffects();
  return copy;
}

std::vector<CZR_VyrnObject*> CZR_VyrnPage::GetDeletedWith(std::span<CZR_VyrnObject* const> objects) const {
  std::vector<CZR_VyrnObject*> deleted;
  std::unordered_set<const CZR_VyrnObject*> known;
  std::unordered_map<const CZR_VyrnObject*, std::size_t> deletedChildren;
  const auto add = [&](CZR_VyrnObject* object) {
    // One that this leaves without children goes, too.
    for (; object && !object->IsRoot() && known.insert(object).second; object = object->GetParent()) {
      deleted.push_back(object);
      const CZR_VyrnObject* const parent = object->GetParent();
      if (!parent || !parent->IsContainer()) return;
      if (++deletedChildren[parent] < parent->GetChildren().size()) return;
    }
  };
  for (CZR_VyrnObject* object : objects) {
    CZR_VyrnObject* const parent = object->GetParent();
    add(parent && parent->GetKind() == ObjectKind::GroupPath ? parent : object);
  }
  std::erase_if(deleted, [&](const CZR_VyrnObject* object) {
    for (const CZR_VyrnObject* above = object->GetParent(); above; above = above->GetParent()) {
      if (known.contains(above)) return true;
    }
    return false;
  });
  return deleted;
}

void CZR_VyrnPage::DeleteObjects(std::span<CZR_VyrnObject* const> objects) {
  std::unordered_map<CZR_VyrnObject*, std::vector<CZR_VyrnObject*>> byParent;
  const std::vector<CZR_VyrnObject*> deleted = GetDeletedWith(objects);
  if (m_document.GetOpenAction()) m_document.GetOpenAction()->RecordDeletion(deleted);
  for (CZR_VyrnObject* object : deleted) {
    if (object->GetParent()) byParent[object->GetParent()].push_back(object);
  }
  for (const auto& [parent, children] : byParent) parent->RemoveChildren(children, Leaving::WithOwnMatrix);
}

std::vector<CZR_VyrnObject*> CZR_VyrnPage::FindEmptyContainers(EmptyContainers kinds) {
  const auto isKind = [kinds](const CZR_VyrnObject& object) {
    switch (object.GetKind()) {
      case ObjectKind::Group:
        return HasAny(kinds, EmptyContainers::Groups);
      case ObjectKind::Folder:
        return HasAny(kinds, EmptyContainers::Folders);
      case ObjectKind::Text:
        return HasAny(kinds, EmptyContainers::Texts);
      default:
        return false;
    }
  };
  std::vector<CZR_VyrnObject*> empty;
  m_root.Walk([&](CZR_VyrnObject& object) {
    if (object.GetChildren().empty() && isKind(object)) empty.push_back(&object);
  });
  return empty;
}

void CZR_VyrnPage::RemoveAllObjects() {
  if (m_document.GetOpenAction()) m_document.GetOpenAction()->RecordDeletion(m_root);
  m_root.RemoveAllChildren(Leaving::WithOwnMatrix);
}

void CZR_VyrnPage::SelectAll() {
  m_selection.Clear();
  std::vector<CZR_VyrnObject*> objects;
  for (const ObjectPtr& object : std::views::reverse(m_root.GetChildren())) objects.push_back(object.get());
  m_selection.Add(objects);
}

// Siblings follow each other in a ring; an only child leads on to its parent's.
static CZR_VyrnObject* Neighbour(CZR_VyrnObject& object, bool forward) {
  if (forward && object.GetKind() == ObjectKind::Folder && !object.GetChildren().empty()) {
    return object.GetChildren().back().get();
  }
  CZR_VyrnObject* const parent = object.GetParent();
  if (!parent) return nullptr;
  const std::size_t count = parent->GetChildren().size();
  if (count < 2) return Neighbour(*parent, !forward);
  return parent->GetChild((*parent->IndexOfChild(object) + (forward ? 1 : count - 1)) % count);
}

CZR_VyrnObject* CZR_VyrnPage::SelectNextObject(int direction) {
  if (IsEmpty()) return nullptr;
  if (m_selection.IsEmpty()) return m_root.GetChildren().back().get();
  CZR_VyrnObject* const next = Neighbour(*m_selection.GetAt(0), direction < 1);
  if (!next || next->IsRoot()) return nullptr;
  m_selection.Clear();
  m_selection.Add(*next);
  return next;
}

std::vector<CZR_VyrnObject*> CZR_VyrnPage::CopySelected() const {
  return {m_selection.GetObjects().begin(), m_selection.GetObjects().end()};
}

CZR_VyrnObject* CZR_VyrnPage::GroupSelected() {
  const std::vector<CZR_VyrnObject*> selected = CopySelected();
  NumberObjects();
  m_selection.Clear();
  CZR_VyrnObject* const group = AddObject(CZR_VyrnObjectList(selected.begin(), selected.end()).Group());
  if (group) m_selection.Add(*group);
  return group;
}

void CZR_VyrnPage::UngroupSelected() {
  const std::vector<CZR_VyrnObject*> selected = CopySelected();
  m_selection.Clear();
  CZR_VyrnObjectList(selected.begin(), selected.end()).Ungroup();
}

void CZR_VyrnPage::RestackSelected(Stacking how) {
  std::unordered_map<CZR_VyrnObject*, std::vector<CZR_VyrnObject*>> byParent;
  for (CZR_VyrnObject* object : m_selection.GetObjects()) byParent[object->GetParent()].push_back(object);
  for (const auto& [parent, children] : byParent) parent->Restack(children, how);
}

void CZR_VyrnPage::MoveSelectionInto(CZR_VyrnObject& folder, const CZR_VyrnObject* anchor) {
  m_selection.SortByPageOrder();
  std::vector<CZR_VyrnObject*> moving(m_selection.GetObjects().begin(), m_selection.GetObjects().end());
  // A folder cannot move into itself.
  std::erase_if(moving, [&](const CZR_VyrnObject* object) {
    return object == &folder || object->ContainsDescendant(folder) || object == anchor;
  });
  m_selection.Clear();
  folder.GetTopObject().ApplyIdentityTransform(TransformFlags::None);
  std::vector<ObjectPtr> moved;
  for (CZR_VyrnObject* object : moving) moved.push_back(object->RemoveFromParent());
  std::size_t index = anchor ? folder.IndexOfChild(*anchor).value_or(folder.GetChildren().size()) + 1 : 0;
  for (ObjectPtr& object : moved) folder.InsertChild(std::move(object), index++);
}
