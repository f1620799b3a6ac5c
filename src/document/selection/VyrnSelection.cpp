#include "document/selection/VyrnSelection.h"

#include <algorithm>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"

void CZR_VyrnSelection::OnChanged() {
  if (m_page) m_page->GetDocument().Changed(Change::Selection);
}

// Objects below a selected one are selected, too, but not listed.
bool CZR_VyrnSelection::Contains(const CZR_VyrnObject& object) const {
  if (!m_page) return m_listed.contains(&object);
  return object.IsSelected() && !(object.GetParent() && object.GetParent()->IsSelected());
}

static bool CanBeSelected(const CZR_VyrnObject& object, CZR_VyrnSelection::Adding how) {
  return !object.IsLocked() && (object.IsVisible() || HasAny(how, CZR_VyrnSelection::Adding::Hidden));
}

void CZR_VyrnSelection::Add(CZR_VyrnObject& object, Adding how) {
  if (HasAny(how, Adding::Toggle) && CanBeSelected(object, how) && Remove(object)) return;
  if (AddQuietly(object, how)) OnChanged();
}

bool CZR_VyrnSelection::AddQuietly(CZR_VyrnObject& object, Adding how) {
  if (!CanBeSelected(object, how) || (m_page ? object.IsSelected() : Contains(object))) return false;
  // Objects below this one that were in the list are now selected as parts of it, and leave the list.
  bool listedBelow = false;
  for (const ObjectPtr& child : object.GetChildren()) {
    child->Walk(
        [&](const CZR_VyrnObject& below) { listedBelow |= m_page ? below.IsSelected() : m_listed.erase(&below) > 0; });
  }
  if (m_page) {
    object.SetSelected(true, true);
  } else {
    m_listed.insert(&object);
  }
  if (listedBelow) std::erase_if(m_objects, [this](const CZR_VyrnObject* each) { return !Contains(*each); });
  m_objects.push_back(&object);
  return true;
}

void CZR_VyrnSelection::Add(std::span<CZR_VyrnObject* const> objects) {
  bool changed = false;
  for (CZR_VyrnObject* object : objects) changed |= AddQuietly(*object, Adding::None);
  if (changed) OnChanged();  // once for all
}

bool CZR_VyrnSelection::Remove(CZR_VyrnObject& object) {
  const bool selected = m_page ? object.IsSelected() : Contains(object);
  if (!selected) return false;
  if (m_page) {
    object.SetSelected(false, true);
    SplitSelectedAncestors(object);
  }
  m_listed.erase(&object);
  std::erase(m_objects, &object);
  OnChanged();
  return true;
}

// The members of a group that stay selected take its place.
void CZR_VyrnSelection::SplitSelectedAncestors(CZR_VyrnObject& object) {
  for (CZR_VyrnObject* above = object.GetParent(); above; above = above->GetParent()) {
    if (!above->IsSelected()) continue;
    above->SetSelected(false);
    std::erase(m_objects, above);
    for (const ObjectPtr& child : above->GetChildren()) {
      if (child->IsSelected()) m_objects.push_back(child.get());
    }
  }
}

void CZR_VyrnSelection::Clear() {
  m_nodes.Clear();
  if (m_objects.empty()) return;
  if (m_page) ForEach([](CZR_VyrnObject& object) { object.SetSelected(false, true); });
  m_objects.clear();
  m_listed.clear();
  OnChanged();
}

void CZR_VyrnSelection::ForgetObjects(std::span<const ObjectPtr> leaving) {
  const auto hasLeft = [this](const CZR_VyrnObject& object) { return object.GetPage() != m_page; };
  m_nodes.ForgetObjects(hasLeft);
  if (m_objects.empty()) return;
  bool anySelected = false;
  for (const ObjectPtr& object : leaving) {
    object->Walk([&anySelected](const CZR_VyrnObject& each) { anySelected |= each.IsSelected(); });
  }
  if (!anySelected) return;
  const std::size_t listed = std::erase_if(m_objects, [&](const CZR_VyrnObject* each) { return hasLeft(*each); });
  for (const ObjectPtr& object : leaving) object->SetSelected(false, true);
  if (listed) OnChanged();
}

CZR_VyrnObject* CZR_VyrnSelection::GetAt(std::size_t index) const {
  return index < m_objects.size() ? m_objects[index] : nullptr;
}

CZR_VyrnObject* CZR_VyrnSelection::GetSingle() const { return m_objects.size() == 1 ? m_objects.front() : nullptr; }

bool CZR_VyrnSelection::ContainsOrInside(const CZR_VyrnObject& object) const {
  for (const CZR_VyrnObject* each = &object; each; each = each->GetParent()) {
    if (Contains(*each)) return true;
  }
  return false;
}

static std::size_t CountNonFolderObjects(const CZR_VyrnObject& object) {
  if (object.GetKind() != ObjectKind::Folder) return 1;
  std::size_t count = 0;
  for (const ObjectPtr& child : object.GetChildren()) count += CountNonFolderObjects(*child);
  return count;
}

std::size_t CZR_VyrnSelection::CountObjects() const {
  std::size_t count = 0;
  for (const CZR_VyrnObject* object : m_objects) count += CountNonFolderObjects(*object);
  return count;
}

CZR_VyrnObject* CZR_VyrnSelection::GetLastFolder() const {
  if (m_objects.empty()) return nullptr;
  CZR_VyrnObject* const last = m_objects.back();
  return last->GetKind() == ObjectKind::Folder ? last : ZR_GetFolderAncestor(*last);
}

CZR_VyrnObject* CZR_VyrnSelection::GetSinglePathObject() const {
  CZR_VyrnObject* const single = GetSingle();
  return single && single->GetRenderPathList(RenderFlags::All).GetPaths().size() == 1 ? single : nullptr;
}

CZR_VyrnObject* CZR_VyrnSelection::GetSingleText() const {
  CZR_VyrnObject* const single = GetSingle();
  if (!single) return nullptr;
  if (single->IsText()) return single;
  return ZR_GetTextAndPath(*single).text;
}

CZR_VyrnObject* CZR_VyrnSelection::GetBackmostTopObject() const {
  const auto backmost = std::ranges::min_element(m_objects, {}, &CZR_VyrnObject::GetTreeOrder);
  if (backmost == m_objects.end()) return nullptr;
  CZR_VyrnObject* const top = ZR_GetTopGroupAncestor(**backmost);
  return top ? top : *backmost;
}

bool CZR_VyrnSelection::HasSeveralItems() const {
  if (m_objects.size() != 1) return m_objects.size() > 1;
  const CZR_VyrnObject* object = m_objects.front();
  while (object->IsGroup() && object->GetChildren().size() == 1) object = object->GetChild(0);
  return object->IsGroup() && object->GetChildren().size() > 1;
}

bool CZR_VyrnSelection::HasSeveralPaths() const {
  std::size_t paths = 0;
  for (const CZR_VyrnObject* object : m_objects) {
    object->Walk([&paths](const CZR_VyrnObject& each) {
      if (!each.IsGroup()) paths += each.GetPathCount();
      return paths < 2;
    });
    if (paths > 1) return true;
  }
  return false;
}

bool CZR_VyrnSelection::CanUngroup() const {
  const CZR_VyrnObject* const single = GetSingle();
  if (!single) return m_objects.size() > 1;
  return single->GetKind() == ObjectKind::Group && single->GetChildren().size() > 1;
}

bool CZR_VyrnSelection::HasGroupOrText() const {
  return std::ranges::any_of(m_objects, [](const CZR_VyrnObject* object) {
    return (object->GetKind() == ObjectKind::Group || object->IsText()) && !ZR_GetTextAndPath(*object).text;
  });
}

void CZR_VyrnSelection::SortByPageOrder() {
  if (!m_page) {
    std::ranges::stable_sort(m_objects, {}, &CZR_VyrnObject::GetTreeOrder);
    return;
  }
  m_page->NumberObjects();
  m_objects.clear();
  m_page->GetRoot().Walk([this](CZR_VyrnObject& object) {
    if (object.IsSelected()) m_objects.push_back(&object);
    return !object.IsSelected();
  });
}

void CZR_VyrnSelection::Draw(CZR_DrawContext& context, DrawFlags flags) const {
  static const CZR_Color accent(0.0, 1.0, 0.0);
  for (const CZR_VyrnObject* object : m_objects) {
    const CZR_Color layer = object->GetOwn(Attributes::LayerColor);
    const DrawColors colors{&accent, &layer};
    const TextAndPath pair = ZR_GetTextAndPath(*object);
    if (pair.path && HasAny(flags, DrawFlags::Nodes)) pair.path->Draw(context, DrawFlags::Nodes, colors);
    const bool withNodes = pair.path || object->GetKind() == ObjectKind::Shape;
    object->Draw(context, withNodes ? flags : flags & ~DrawFlags::Nodes, colors);
  }
}

void CZR_VyrnSelection::SelectNodesInRect(bool clearFirst, const CZR_DoubleRect& rect) {
  if (clearFirst) m_nodes.Clear();
  for (CZR_VyrnObject* object : m_objects) {
    const CZR_VyrnPathList& outline = object->GetRenderPathList(RenderFlags::Style);
    for (CZR_VyrnPathPoint* node : outline.CollectPointsInRect(rect, PointSearch::AnchorsOnly)) {
      m_nodes.AddNode(*object, *node, NodePick::AnchorsOnly);
    }
  }
}

std::vector<std::int64_t> CZR_VyrnSelection::GetSerials() const {
  std::vector<std::int64_t> serials(m_objects.size());
  std::ranges::transform(m_objects, serials.begin(), &CZR_VyrnObject::GetId);
  return serials;
}
