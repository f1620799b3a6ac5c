/*
 * Keeps the pages, the mat and the counters for new pages, and announces what changes. An edit of
 * the pages or the mat goes in a fixed order: the open undo action, if there is one, is told while
 * the old state still stands, then the change is made and ZR_NextChange called, and last the
 * listeners of m_OnChange hear of it. TakePages and SetPages are the exception and tell neither
 * the action nor the listeners. The current page is a plain pointer into the owned pages, so it is
 * moved or cleared whenever its page goes.
 */
#include "document/VyrnDocument.h"

#include <algorithm>
#include <utility>

#include "core/MoveToGap.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectRoot.h"
#include "document/undo/UndoManager.h"

// Without a cutter hook, a default frame is used.
static CutterFrame CurrentCutter() {
  const auto& cutter = ZR_DocumentHooks().cutter;
  return cutter ? cutter() : CutterFrame{};
}

// The cut plan is made in the initializer because InitDefaults writes through its pointer. Numbers
// start at 1 and count up for the whole run.
CZR_VyrnDocument::CZR_VyrnDocument() : m_cutPlan(std::make_unique<CutPlan>()) {
  static std::int64_t last = 0;
  m_number = ++last;
  m_undoManager = std::make_unique<CZR_UndoManager_Vyrn>(*this);
  ResetPathAndName();
  InitDefaults();
}

// Defined here, where the types that the header only declares are complete, as unique_ptr needs.
CZR_VyrnDocument::~CZR_VyrnDocument() = default;

void CZR_VyrnDocument::InitDefaults() {
  Reset();
  m_mat = {};
  displayUnit = 0;
  *m_cutPlan = {};
  // Must come before the next line, which puts the insertion point in the corner of the usable
  // area.
  UpdateUsableArea();
  insertionPoint = {m_mat.GetUsableArea().left, m_mat.GetUsableArea().top};
}

void CZR_VyrnDocument::Reset() {
  DeleteAllPages();
  m_nextPageNumber = m_nextPageName = 1;
}

CZR_VyrnPage* CZR_VyrnDocument::GetPage(std::size_t index) const {
  return index < m_pages.size() ? m_pages[index].get() : nullptr;
}

std::optional<std::size_t> CZR_VyrnDocument::GetPageIndex(const CZR_VyrnPage& page) const {
  const auto found = std::ranges::find(m_pages, &page, &std::unique_ptr<CZR_VyrnPage>::get);
  if (found == m_pages.end()) return std::nullopt;
  return found - m_pages.begin();
}

CZR_VyrnPage* CZR_VyrnDocument::FindPageByNumber(std::int64_t number) const {
  const auto found = std::ranges::find_if(m_pages, [&](const auto& page) { return page->GetNumber() == number; });
  return found == m_pages.end() ? nullptr : found->get();
}

// Null is allowed. Choosing the page that is current already tells nobody.
void CZR_VyrnDocument::SetCurrentPage(CZR_VyrnPage* page) {
  if (m_current == page) return;
  m_current = page;
  Changed(Change::Pages);
}

CZR_VyrnPage& CZR_VyrnDocument::AddPage(std::unique_ptr<CZR_VyrnPage> page) {
  return InsertPage(std::move(page), m_pages.size());
}

CZR_VyrnPage& CZR_VyrnDocument::InsertPage(std::unique_ptr<CZR_VyrnPage> page, std::size_t index) {
  if (m_openAction) m_openAction->OnPagesChange();
  // An index past the end means the end: with 3 pages, 9 inserts at 3.
  const auto at = m_pages.begin() + std::min(index, m_pages.size());
  CZR_VyrnPage& added = **m_pages.insert(at, std::move(page));
  ZR_NextChange();
  // This also fires the change: a page just added can't be the current one yet.
  SetCurrentPage(&added);
  return added;
}

std::unique_ptr<CZR_VyrnPage> CZR_VyrnDocument::DetachPage(const CZR_VyrnPage& page) {
  const auto index = GetPageIndex(page);
  if (!index) return nullptr;
  if (m_openAction) m_openAction->OnPageLeaves(page);
  std::unique_ptr<CZR_VyrnPage> detached = std::move(m_pages[*index]);
  m_pages.erase(m_pages.begin() + *index);
  ZR_NextChange();
  // After the page at 2 leaves, the one at 1 is current; after the one at 0, the new first, or
  // null if none is left. It is set directly, so that the listeners hear of one change and not
  // two.
  if (m_current == &page) m_current = GetPage(*index > 0 ? *index - 1 : 0);
  Changed(Change::Pages);
  return detached;
}

void CZR_VyrnDocument::DeletePage(const CZR_VyrnPage& page) {
  const std::unique_ptr<CZR_VyrnPage> deleted = DetachPage(page);
  // The deleted page is still alive here, so the blank one can take over whether guides are shown.
  // For the last page the listeners are called twice, the first time with no pages.
  if (deleted && m_pages.empty()) AddPage(std::make_unique<CZR_VyrnPage>(*this)).showGuides = deleted->showGuides;
}

bool CZR_VyrnDocument::ReplacePage(std::unique_ptr<CZR_VyrnPage> page, std::int64_t number) {
  const auto old = std::ranges::find_if(m_pages, [&](const auto& each) { return each->GetNumber() == number; });
  if (old == m_pages.end()) return false;
  // A page with another number is another page: one leaves, and one comes.
  if (m_openAction) {
    if (page->GetNumber() == number)
      m_openAction->RecordPage(**old);
    else
      m_openAction->OnPageLeaves(**old);
  }
  // Has to be asked before the assignment, which destroys the old page.
  const bool wasCurrent = m_current == old->get();
  *old = std::move(page);
  if (wasCurrent) m_current = old->get();
  ZR_NextChange();
  Changed(Change::Pages);
  return true;
}

// The current page stays current, since the pointer follows the page and not its place.
bool CZR_VyrnDocument::MovePage(std::size_t from, std::size_t to) {
  if (from == to || from >= m_pages.size()) return false;
  if (m_openAction) m_openAction->OnPagesChange();
  ZR_MoveToGap(m_pages, from, to);
  ZR_NextChange();
  Changed(Change::Pages);
  return true;
}

void CZR_VyrnDocument::DeleteAllPages() {
  if (m_pages.empty()) return;
  for (const auto& page : m_pages) {
    // The action needs the pages alive, so it hears of each before any is destroyed.
    if (m_openAction) m_openAction->OnPageLeaves(*page);
  }
  m_current = nullptr;
  m_pages.clear();
  ZR_NextChange();
  Changed(Change::Pages);
}

std::vector<std::unique_ptr<CZR_VyrnPage>> CZR_VyrnDocument::TakePages() {
  m_current = nullptr;
  return std::exchange(m_pages, {});
}

void CZR_VyrnDocument::SetPages(std::vector<std::unique_ptr<CZR_VyrnPage>> pages) {
  // Pages still in the document would be destroyed here.
  m_pages = std::move(pages);
  m_current = GetPage(0);
  ZR_NextChange();
}

std::int64_t CZR_VyrnDocument::NextPageNumber(bool advance) { return advance ? m_nextPageNumber++ : m_nextPageNumber; }

void CZR_VyrnDocument::ReservePageNumber(std::int64_t number) {
  constexpr std::int64_t kNeverReached = INT64_MAX / 2;  // by counting; a damaged file may name any number
  // Reading page 7 makes the next new number at least 8; a lower one changes nothing. The limit
  // also keeps the addition from overflowing.
  if (number < kNeverReached) m_nextPageNumber = std::max(m_nextPageNumber, number + 1);
}

// Names have a counter of their own, so reserving a page number doesn't move them on.
CZR_String CZR_VyrnDocument::MakePageName(bool advance) {
  CZR_String name;
  name = ZR_FormatText("Page %d", advance ? m_nextPageName++ : m_nextPageName);
  return name;
}

void CZR_VyrnDocument::SetMat(const DocumentMat& mat) {
  // An equal mat ends here, so setting it again leaves no trace in the history.
  if (m_mat == mat) return;
  if (m_openAction) m_openAction->OnPagesChange();
  m_mat = mat;
  ZR_NextChange();
  Changed(Change::Mat);
}

bool CZR_VyrnDocument::SetMatSizeUnits(MatSize size) {
  // Worked out on a copy: a refused size leaves the document as it was, and size and usable area
  // arrive as one change.
  DocumentMat mat = m_mat;
  if (!mat.SetMatSizeUnits(size)) return false;
  mat.UpdateUsableArea(CurrentCutter());
  SetMat(mat);
  return true;
}

bool CZR_VyrnDocument::SetMaterialSizeUnits(MatSize size) {
  DocumentMat mat = m_mat;
  if (!mat.SetMaterialSizeUnits(size)) return false;
  SetMat(mat);
  return true;
}

// Turns an object about the page with its mat: to the left when that becomes horizontal, and back.
static void TurnWithMat(CZR_VyrnObject& object, bool toHorizontal, Point newMatSize) {
  // Read before the rotation, which changes both.
  const Point at = object.GetPosition(), extent = object.GetSize();
  const double degrees = toHorizontal ? 90 : -90;
  ZR_RotateAboutOrigin(object, degrees, degrees);
  if (toHorizontal) {
    // On a mat that becomes 24 by 12, an object at 1, 2 of size 3 by 4 moves to 2, 8. Turned back,
    // it is 4 by 3 on a mat of 12 by 24, and the other branch returns it to 1, 2.
    object.SetPosition(at.y, newMatSize.y - (at.x + extent.x));
  } else {
    object.SetPosition(newMatSize.x - (at.y + extent.y), at.x);
  }
  object.RebuildEffects();
}

void CZR_VyrnDocument::SetOrientation(DocumentMat::Orientation orientation, bool moveObjects) {
  if (orientation == m_mat.GetOrientation()) return;
  if (moveObjects && m_openAction) {
    // Recorded before anything turns, so that the old transforms are the ones kept.
    for (const auto& page : m_pages) m_openAction->RecordTransforms(page->GetRoot());
  }
  DocumentMat mat = m_mat;
  mat.SetOrientation(orientation);
  mat.UpdateUsableArea(CurrentCutter());
  // Listeners hear of the new mat while the objects still lie as before; the change fired at the
  // end tells of the objects.
  SetMat(mat);
  if (!moveObjects) return;

  for (const auto& page : m_pages) {
    for (const ObjectPtr& object : page->GetRoot().GetChildren())
      TurnWithMat(*object, orientation == DocumentMat::Horizontal, mat.GetOrientedMatSize());
  }
  Changed(Change::Objects);
}

void CZR_VyrnDocument::UpdateUsableArea() {
  DocumentMat mat = m_mat;
  mat.UpdateUsableArea(CurrentCutter());
  SetMat(mat);
}

// Fires no change; a caller that shows the name must update it itself.
void CZR_VyrnDocument::SetFilePath(const CZR_Path& path) {
  m_filePath = path;
  m_name = path.GetStem();
}

void CZR_VyrnDocument::ResetPathAndName() {
  m_filePath = {};
  m_name = "Untitled";
}

bool CZR_VyrnDocument::SetZoom(double zoom) {
  // Written as a negation so that NaN is refused too. Exactly 0.01 is refused, exactly 100
  // accepted.
  if (!(zoom > 0.01 && zoom <= 100)) return false;
  m_zoom = zoom;
  return true;
}
