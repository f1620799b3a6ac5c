// Children, and their order.
#include <algorithm>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectRoot.h"
#include "document/undo/UndoAction_Vyrn.h"

namespace {

// Moves the marked children by one place. A marked child does not pass another one, so that several keep their order
// when they have reached the front.
template <class Iterator>
bool MoveByOne(Iterator first, Iterator last) {
  bool moved = false;
  if (first == last) return false;
  for (Iterator at = first, next = std::next(at); next != last; at = next, ++next) {
    if ((*at)->IsMarked() || !(*next)->IsMarked()) continue;
    std::iter_swap(at, next);
    moved = true;
  }
  return moved;
}

}  // namespace

CZR_VyrnPage* CZR_VyrnObject::GetPage() const {
  const CZR_VyrnObject* top = this;
  while (top->m_parent) top = top->m_parent;
  return top->IsRoot() ? static_cast<const CZR_VyrnObjectRoot*>(top)->GetOwnerPage() : nullptr;
}

CZR_VyrnObject* CZR_VyrnObject::GetChild(std::size_t index) const {
  return index < m_children.size() ? m_children[index].get() : nullptr;
}

CZR_VyrnObject* CZR_VyrnObject::InsertChild(ObjectPtr child, std::size_t index) {
  CZR_VyrnObject* inserted = child.get();
  if (CZR_VyrnPage* page = GetPage(); page && !IsText()) page->OnTreeChanges();
  if (!PassesTransforms()) inserted->SetLayerColor(GetOwn(Attributes::LayerColor));
  inserted->m_parent = this;
  m_children.insert(m_children.begin() + std::min(index, m_children.size()), std::move(child));
  if (CZR_VyrnPage* page = GetPage()) page->OnObjectEnters(*inserted);
  OnBoundsChanged();
  SetModified();
  return inserted;
}

void CZR_VyrnObject::InsertChildren(std::vector<ObjectPtr> children, std::size_t index) {
  if (children.empty()) return;
  CZR_VyrnPage* const page = GetPage();
  if (page && !IsText()) page->OnTreeChanges();  // to undo, a text with its letters is one object
  for (const ObjectPtr& child : children) {
    if (!PassesTransforms()) child->SetLayerColor(GetOwn(Attributes::LayerColor));
    child->m_parent = this;
    if (page) page->OnObjectEnters(*child);
  }
  m_children.insert(m_children.begin() + std::min(index, m_children.size()), std::move_iterator(children.begin()),
                    std::move_iterator(children.end()));
  OnBoundsChanged();
  SetModified();
}

void CZR_VyrnObject::PutBackChildren(std::vector<PlacedChild> children) {
  CZR_VyrnPage* const page = GetPage();
  std::vector<ObjectPtr> all;
  all.reserve(m_children.size() + children.size());
  auto old = m_children.begin();
  for (PlacedChild& child : children) {
    while (all.size() < child.index && old != m_children.end()) all.push_back(std::move(*old++));
    child.object->m_parent = this;
    all.push_back(std::move(child.object));
    if (page) page->OnObjectEnters(*all.back());
  }
  std::move(old, m_children.end(), std::back_inserter(all));
  m_children = std::move(all);
  OnBoundsChanged();
  SetModified();
}

// Gives the children in their order.
std::vector<ObjectPtr> CZR_VyrnObject::TakeMarkedChildren(Leaving how) {
  CZR_VyrnPage* const page = GetPage();
  // To undo, a text with its letters is one object.
  if (CZR_UndoAction_Vyrn* const action = page && !IsText() ? page->GetOpenAction() : nullptr) {
    std::vector<CZR_VyrnObject*> leaving;
    for (const ObjectPtr& child : m_children) {
      if (child->m_marked) leaving.push_back(child.get());
    }
    if (!leaving.empty()) action->OnObjectsLeave(*page, leaving, how);
  }
  const CZR_Matrix outer = how == Leaving::WithOwnMatrix ? CZR_Matrix{} : GetAccumulatedMatrix();
  std::vector<ObjectPtr> taken;
  std::erase_if(m_children, [&](ObjectPtr& child) {
    if (!child->m_marked) return false;
    child->m_marked = false;
    child->m_parent = nullptr;
    child->TakeMatrix(outer);
    taken.push_back(std::move(child));
    return true;
  });
  if (taken.empty()) return taken;
  if (page) page->OnObjectsLeave(taken);
  OnBoundsChanged();
  SetModified();
  return taken;
}

std::vector<ObjectPtr> CZR_VyrnObject::RemoveChildren(std::span<CZR_VyrnObject* const> children, Leaving how) {
  for (CZR_VyrnObject* child : children) child->m_marked = child->m_parent == this;
  return TakeMarkedChildren(how);
}

std::vector<ObjectPtr> CZR_VyrnObject::RemoveAllChildren(Leaving how) {
  for (const ObjectPtr& child : m_children) child->m_marked = true;
  return TakeMarkedChildren(how);
}

ObjectPtr CZR_VyrnObject::RemoveChild(CZR_VyrnObject& child, Leaving how) {
  CZR_VyrnObject* const itself[] = {&child};
  std::vector<ObjectPtr> taken = RemoveChildren(itself, how);
  return taken.empty() ? nullptr : std::move(taken.front());
}

// When the target is this object's own parent, the children take this object's place, just behind it.
void CZR_VyrnObject::MoveChildrenTo(CZR_VyrnObject& target) {
  // Children leave with all matrices above them, of which the target's must not act once more.
  const CZR_Matrix there = target.GetAccumulatedMatrix().GetInverse();
  std::vector<ObjectPtr> children =
      RemoveAllChildren(target.GetPage() == GetPage() ? Leaving::ToReturn : Leaving::InPlace);
  for (const ObjectPtr& child : children) child->TakeMatrix(there);
  const std::size_t first = target.IndexOfChild(*this).value_or(target.m_children.size()), count = children.size();
  target.InsertChildren(std::move(children), first);
  if (there.IsIdentity()) return;
  for (std::size_t i = first; i < first + count; ++i) target.m_children[i]->UpdateTransform();
}

std::optional<std::size_t> CZR_VyrnObject::IndexOfChild(const CZR_VyrnObject& child) const {
  if (child.m_parent != this) return std::nullopt;
  return std::ranges::find(m_children, &child, &ObjectPtr::get) - m_children.begin();
}

void CZR_VyrnObject::Restack(std::span<CZR_VyrnObject* const> children, Stacking how) {
  const auto moves = [](const ObjectPtr& child) { return child->m_marked; };
  const auto stays = [](const ObjectPtr& child) { return !child->m_marked; };
  if (CZR_VyrnPage* page = GetPage()) page->OnTreeChanges();
  for (CZR_VyrnObject* child : children) child->m_marked = true;
  bool moved = false;
  switch (how) {
    case Stacking::Front:
      moved = !std::ranges::is_partitioned(m_children, stays);
      if (moved) std::ranges::stable_partition(m_children, stays);
      break;
    case Stacking::Back:
      moved = !std::ranges::is_partitioned(m_children, moves);
      if (moved) std::ranges::stable_partition(m_children, moves);
      break;
    case Stacking::Forward:
      moved = MoveByOne(m_children.rbegin(), m_children.rend());
      break;
    case Stacking::Backward:
      moved = MoveByOne(m_children.begin(), m_children.end());
      break;
  }
  for (CZR_VyrnObject* child : children) child->m_marked = false;
  if (moved) SetModified();
}

void CZR_VyrnObject::OnParentGroupPath() {
  if (m_parent) m_parent->OnMemberMoved();
}
