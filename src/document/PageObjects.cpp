// Objects that come to a page, move in its tree and go.
#include <algorithm>
#include <ranges>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/UndoAction_Vyrn.h"

CZR_VyrnObject* CZR_VyrnPage::AddObject(ObjectPtr object, AddFlags flags) {
  if (!object) return nullptr;
  if (HasAny(flags, AddFlags::LayerColor)) object->SetLayerColor(NextLayerColor());
  CZR_VyrnObject* const folder = HasAny(flags, AddFlags::ToSelectedFolder) ? m_selection.GetLastFolder() : nullptr;
  if (folder) folder->SetExpanded(true);
  return (folder ? folder : m_root.get())->AddChild(std::move(object));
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
  copy->UpdateTransform();
  copy->RebuildEffects();
  return copy;
}

std::vector<CZR_VyrnObject*> CZR_VyrnPage::GetDeletedWith(std::span<CZR_VyrnObject* const> objects) const {
  std::vector<CZR_VyrnObject*> deleted;
  const auto add = [&deleted](CZR_VyrnObject* object) {
    if (object->IsMarked() || object->IsRoot()) return;
    object->SetMarked(true);
    deleted.push_back(object);
  };
  for (CZR_VyrnObject* object : objects) {
    CZR_VyrnObject* const parent = object->GetParent();
    add(parent && parent->GetKind() == ObjectKind::GroupPath ? parent : object);  // a text and its path go together
  }
  // A group that is left without members goes, too, and then perhaps the group around it.
  for (std::size_t from = 0; from < deleted.size();) {
    const std::vector<CZR_VyrnObject*> latest(deleted.begin() + from, deleted.end());
    from = deleted.size();
    ZR_ForEachParent(latest, [&add](CZR_VyrnObject& parent, auto) {
      if (parent.IsContainer() &&
          std::ranges::all_of(parent.GetChildren(), &CZR_VyrnObject::IsMarked, &ObjectPtr::operator*))
        add(&parent);
    });
  }
  // Objects below others that are deleted go with them, and are not listed.
  std::vector<CZR_VyrnObject*> tops;
  for (CZR_VyrnObject* object : deleted) {
    const CZR_VyrnObject* above = object->GetParent();
    while (above && !above->IsMarked()) above = above->GetParent();
    if (!above) tops.push_back(object);
  }
  for (CZR_VyrnObject* object : deleted) object->SetMarked(false);
  return tops;
}

void CZR_VyrnPage::DeleteObjects(std::span<CZR_VyrnObject* const> objects) {
  const std::vector<CZR_VyrnObject*> deleted = GetDeletedWith(objects);
  CZR_UndoAction_Vyrn* const action = m_document.GetOpenAction();
  if (action) action->RecordDeletion(deleted);
  KeptObjects forGood;
  KeptObjects& deletion = action ? action->GetDeletion() : forGood;
  ZR_ForEachParent(deleted, [&deletion](CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children) {
    deletion.Delete(parent, children);
  });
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
  m_root->Walk([&](CZR_VyrnObject& object) {
    if (object.GetChildren().empty() && isKind(object)) empty.push_back(&object);
  });
  return empty;
}

void CZR_VyrnPage::RemoveAllObjects() {
  if (m_document.GetOpenAction()) m_document.GetOpenAction()->RecordDeletion(*m_root);
  m_root->RemoveAllChildren(Leaving::WithOwnMatrix);
}

void CZR_VyrnPage::SelectAll() {
  m_selection.Clear();
  std::vector<CZR_VyrnObject*> objects;
  objects.reserve(m_root->GetChildren().size());
  for (const ObjectPtr& object : std::views::reverse(m_root->GetChildren())) objects.push_back(object.get());
  m_selection.Add(objects);
}

// The object that Tab goes to next: the sibling in front (`forward`) or behind, in a ring. An only child leads on to
// its parent's neighbour on the other side.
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

// The first object that can be selected, from this one on around the ring of its siblings.
static CZR_VyrnObject* FirstSelectable(const CZR_VyrnObject& object, bool forward) {
  const auto ring = object.GetParent()->GetChildren();
  const std::size_t first = *object.GetParent()->IndexOfChild(object);
  for (std::size_t step = 0; step < ring.size(); ++step) {
    CZR_VyrnObject& each = *ring[(first + (forward ? step : ring.size() - step)) % ring.size()];
    if (each.IsVisible() && !each.IsLocked()) return &each;
  }
  return nullptr;
}

CZR_VyrnObject* CZR_VyrnPage::SelectNextObject(int direction) {
  if (IsEmpty()) return nullptr;
  if (m_selection.IsEmpty()) return FirstSelectable(*m_root->GetChildren().back(), false);
  CZR_VyrnObject* next = Neighbour(*m_selection.GetAt(0), direction < 1);
  if (!next || next->IsRoot()) return nullptr;
  next = FirstSelectable(*next, direction < 1);
  if (!next) return nullptr;
  m_selection.Clear();
  m_selection.Add(*next);
  return next;
}

void CZR_VyrnPage::RestackSelected(Stacking how) {
  const auto selected = m_selection.GetObjects();
  ZR_ForEachParent({selected.begin(), selected.end()},
                   [how](CZR_VyrnObject& parent, auto children) { parent.Restack(children, how); });
}

void CZR_VyrnPage::MoveSelectionInto(CZR_VyrnObject& folder, const CZR_VyrnObject* anchor) {
  m_selection.SortByPageOrder();
  std::vector<CZR_VyrnObject*> moving(m_selection.GetObjects().begin(), m_selection.GetObjects().end());
  // A folder cannot move into itself.
  std::erase_if(moving, [&](const CZR_VyrnObject* object) {
    return object == &folder || ZR_Contains(*object, folder) || object == anchor;
  });
  m_selection.Clear();  // what leaves its parent is no longer selected
  if (!folder.IsVisible() || !ZR_AreAncestorsVisible(folder)) {
    for (CZR_VyrnObject* const object : moving) object->SetVisible(false);  // or its row would show an open eye
  }
  // What moves stays where it is seen, since its own matrix takes in those of its old parents. Matrices above the
  // folder would then move it away, so they first go into the folder's members.
  ZR_GetTopObject(folder).ApplyMatrix({}, TransformFlags::None);
  std::vector<ObjectPtr> moved;
  ZR_ForEachParent(moving, [&moved](CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children) {
    std::ranges::move(parent.RemoveChildren(children, Leaving::ToReturn), std::back_inserter(moved));
  });
  std::ranges::stable_sort(moved, {}, [](const ObjectPtr& object) { return object->GetTreeOrder(); });
  const std::size_t index = anchor ? folder.IndexOfChild(*anchor).value_or(folder.GetChildren().size()) + 1 : 0;
  folder.InsertChildren(std::move(moved), index);
}
