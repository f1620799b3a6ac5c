#include "document/undo/UndoAction_Vyrn.h"

#include <algorithm>
#include <functional>

#include "document/DocumentHooks.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/PropertyItems.h"
#include "document/undo/TransformItem.h"
#include "document/undo/TreeItems.h"
#include "document/undo/Uninterrupted.h"

CZR_UndoAction_Vyrn::CZR_UndoAction_Vyrn(CZR_VyrnDocument& document, std::string_view name)
    : m_document(document), m_name(name), m_selected(GetSelected(document)) {
  if (ZR_DocumentHooks().codec) m_codec = ZR_DocumentHooks().codec(document);
}

CZR_UndoAction_Vyrn::~CZR_UndoAction_Vyrn() {
  if (!m_file.IsEmpty()) m_file.DeleteFile();
}

bool CZR_UndoAction_Vyrn::IsWhole(const CZR_VyrnPage& page) const {
  const std::int64_t number = page.GetNumber();
  return !m_codec || std::ranges::count(m_wholePages, number) > 0 || (m_pages && !m_pages->Had(number));
}

// Calls record(page, the objects on it); nearly always there is one page.
template <class Record>
void CZR_UndoAction_Vyrn::ForEachPage(Objects objects, Record record) {
  const Uninterrupted scope;
  for (std::size_t from = 0, to = 0; from < objects.size(); from = to) {
    const CZR_VyrnPage* const page = objects[from]->GetPage();
    while (to < objects.size() && objects[to]->GetPage() == page) ++to;
    if (page && !IsWhole(*page)) record(*page, objects.subspan(from, to - from));
  }
}

CZR_UndoAction_Vyrn::PageItems& CZR_UndoAction_Vyrn::NeedItems(const CZR_VyrnPage& page) {
  const auto items = std::ranges::find(m_pageItems, page.GetNumber(), &PageItems::page);
  return items != m_pageItems.end() ? *items : m_pageItems.emplace_back(PageItems{page.GetNumber()});
}

template <class Item>
Item& CZR_UndoAction_Vyrn::Need(const CZR_VyrnPage& page, Item* PageItems::*which) {
  PageItems& items = NeedItems(page);
  if (!(items.*which)) {
    auto item = std::make_unique<Item>(page);
    items.*which = item.get();
    m_items.push_back(std::move(item));
  }
  return *(items.*which);
}

void CZR_UndoAction_Vyrn::RecordTransforms(Objects objects) {
  ForEachPage(objects, [this](const CZR_VyrnPage& page, Objects onPage) {
    // A group's matrix may go into all of its members.
    Need(page, &PageItems::transforms).Record(ZR_GetTopObjects(onPage));
  });
}

void CZR_UndoAction_Vyrn::RecordObjects(Objects objects) {
  RecordWhole(objects);
  RecordTransforms(objects);
}

// The objects' item comes after the others. Undo goes backwards, and so restores the objects first.
void CZR_UndoAction_Vyrn::RecordWhole(Objects objects) {
  ForEachPage(objects, [this](const CZR_VyrnPage& page, Objects onPage) {
    TransformItem& transforms = Need(page, &PageItems::transforms);
    transforms.OnTakenWhole(onPage);
    transforms.Record(onPage);
    Need(page, &PageItems::attributes).OnTakenWhole(onPage);
    Need(page, &PageItems::objects).Record(onPage, *m_codec);
  });
}

void CZR_UndoAction_Vyrn::RecordDeletion(Objects objects) {
  ForEachPage(objects, [this](const CZR_VyrnPage& page, Objects onPage) {
    Need(page, &PageItems::tree).OnDeleting(onPage, *m_codec);
  });
}

void CZR_UndoAction_Vyrn::RecordPage(const CZR_VyrnPage& page) {
  if (IsWhole(page)) return;
  const Uninterrupted scope;
  AddItem(std::make_unique<WholePageItem>(page, *m_codec));
  m_wholePages.push_back(page.GetNumber());
}

void CZR_UndoAction_Vyrn::AddItem(std::unique_ptr<CZR_UndoActionItem_Vyrn> item) { m_items.push_back(std::move(item)); }

bool CZR_UndoAction_Vyrn::Covers(const CZR_VyrnObject& object) const {
  return IsWhole(*object.GetPage()) || std::ranges::any_of(m_items, [&](auto& item) { return item->Covers(object); });
}

void CZR_UndoAction_Vyrn::OnPagesChange() {
  if (m_pages) return;
  auto pages = std::make_unique<PagesItem>(m_document);
  m_pages = pages.get();
  m_pages->RecordPages();
  m_items.insert(m_items.begin(), std::move(pages));  // the pages must be there before what is on them
}

void CZR_UndoAction_Vyrn::OnPageLeaves(const CZR_VyrnPage& page) {
  const Uninterrupted scope;
  OnPagesChange();
  if (!m_codec) return;
  m_pages->OnPageLeaves(page, *m_codec);
  for (const PageItems& items : m_pageItems) {
    if (items.page == page.GetNumber() && items.tree) items.tree->Finish(page, *m_codec);
  }
}

void CZR_UndoAction_Vyrn::OnTreeChanges(CZR_VyrnPage& page) {
  ++m_treeChanges;
  if (!IsWhole(page)) Need(page, &PageItems::tree);
}

void CZR_UndoAction_Vyrn::OnObjectsLeave(CZR_VyrnPage& page, Objects leaving, Leaving how) {
  const Uninterrupted scope;
  OnTreeChanges(page);
  if (IsWhole(page)) return;
  TreeItem& tree = Need(page, &PageItems::tree);
  std::vector<CZR_VyrnObject*> moving(leaving.begin(), leaving.end());
  std::erase_if(moving, [&tree](const CZR_VyrnObject* object) { return tree.IsDeleting(*object); });
  if (moving.empty()) return;
  if (how != Leaving::ToReturn) tree.OnLeaving(moving, *m_codec);
  // Objects get other matrices in another parent, and the colour of its layer.
  Need(page, &PageItems::transforms).Record(moving);
}

// A new object is written whole by the tree's item, so its attributes need not be recorded.
void CZR_UndoAction_Vyrn::OnAttributesChange(const CZR_VyrnPage& page, const CZR_VyrnObject& object) {
  if (IsWhole(page)) return;
  const PageItems& items = NeedItems(page);
  if (items.tree && !items.tree->Had(object)) return;
  if (!items.attributes) Need(page, &PageItems::attributes);
  if (items.attributes->Record(object) && items.transforms) items.transforms->OnAttributesTaken(object);
}

void ZR_OnAttributesChange(const CZR_VyrnObject& object) {
  const CZR_VyrnPage* const page = object.GetPage();
  CZR_UndoAction_Vyrn* const action = page ? page->GetOpenAction() : nullptr;
  if (action) action->OnAttributesChange(*page, object);
}

void CZR_UndoAction_Vyrn::OnMatricesChange(CZR_VyrnObject& object) {
  ForEachPage(One{&object},
              [this](const CZR_VyrnPage& page, Objects onPage) { Need(page, &PageItems::transforms).Record(onPage); });
}

void CZR_UndoAction_Vyrn::OnBaking(CZR_VyrnObject& object) { RecordWhole(One{&object}); }

// Keeps the objects in memory if the edit has only deleted or only added some: undo then need not read them from a
// file.
void CZR_UndoAction_Vyrn::KeepObjects() {
  const TreeItem* const tree = m_items.size() == 1 && !m_pageItems.empty() ? m_pageItems[0].tree : nullptr;
  if (tree && m_treeChanges == m_deletion.GetCount()) return;  // each change was a deletion
  if (tree && m_deletion.IsEmpty())
    ZR_ForEachParent(tree->GetOnlyAdded(), std::bind_front(&KeptObjects::NoteAdded, &m_addition));
  ForgetDeletion();
}

void CZR_UndoAction_Vyrn::ForgetDeletion() {
  if (m_addition.IsEmpty()) ForgetObjects();
}

void CZR_UndoAction_Vyrn::ForgetObjects() {
  m_deletion = {};
  m_addition = {};
  m_selected = m_selectedAfter = {};
}

bool CZR_UndoAction_Vyrn::Replay(UndoDirection direction) {
  const bool adds = m_deletion.IsEmpty();  // undoing an addition takes objects out, and so does redoing a deletion
  KeptObjects& kept = adds ? m_addition : m_deletion;
  if (kept.IsEmpty()) return m_file.IsEmpty() ? ReplayText(direction) : ReplayFile(m_document, m_file, direction);
  const Uninterrupted scope;
  const bool undo = direction == UndoDirection::Undo;
  if (undo == adds)
    kept.TakeOut(m_document);
  else
    kept.PutBack(m_document);
  Select(m_document, undo ? m_selected : m_selectedAfter);
  return true;
}
