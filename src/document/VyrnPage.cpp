#include "document/VyrnPage.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "document/VyrnDocument.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/VyrnObjectRoot.h"
#include "document/undo/PageExtras.h"
#include "document/undo/UndoAction_Vyrn.h"

// Each is 0x00BBGGRR: red comes first, then green and blue.
static constexpr std::array<unsigned, 17> kLayerColors{0x0000DD, 0x00DD00, 0xDD0000, 0xDD00DD, 0xDDDD00, 0x00DDDD,
                                                       0x7096FF, 0x8CD9B4, 0xCF966E, 0xB06E8F, 0xB585ED, 0x4155E9,
                                                       0x33BE7E, 0x495D00, 0x7A00E1, 0x88A3B9, 0x112B4C};

CZR_DoubleRect PageRegMarks::GetCornerBounds() const {
  return {std::min(topLeft.x, bottomLeft.x), std::min(topLeft.y, topRight.y), std::max(topRight.x, bottomRight.x),
          std::max(bottomLeft.y, bottomRight.y)};
}

CZR_VyrnPage::CZR_VyrnPage(CZR_VyrnDocument& document)
    : showGuides(true),
      m_document(document),
      m_number(document.NextPageNumber(true)),
      m_name(document.MakePageName(true)),
      m_selection(this),
      m_root(std::make_unique<CZR_VyrnObjectRoot>(this)) {}

CZR_VyrnPage::CZR_VyrnPage(CZR_VyrnDocument& document, std::int64_t number)
    : showGuides(true),
      m_document(document),
      m_number(number),
      m_selection(this),
      m_root(std::make_unique<CZR_VyrnObjectRoot>(this)) {}

CZR_VyrnPage::~CZR_VyrnPage() = default;

// The sheet may also be cut from a copy of its page. What is selected there is found on it by the copy's own ids.
static std::shared_ptr<const PrintedSheet> SheetFor(const CZR_VyrnPage& copy, const CZR_VyrnPage& page) {
  if (!page.printed || !page.printed->page) return page.printed;
  std::vector<std::int64_t> ids;
  page.GetRoot().Walk([&ids](const CZR_VyrnObject& object) { ids.push_back(object.GetId()); });
  std::unordered_map<std::int64_t, std::int64_t> idInCopy;
  copy.GetRoot().Walk([&, next = ids.begin()](const CZR_VyrnObject& object) mutable {
    if (next != ids.end()) idInCopy[*next++] = object.GetId();
  });
  auto sheet = std::make_shared<PrintedSheet>(*page.printed);
  sheet->page = std::make_shared<CZR_VyrnPage>(copy.GetDocument(), copy.GetNumber());
  CZR_VyrnObject& root = sheet->page->GetRoot();
  for (const ObjectPtr& object : page.printed->page->GetRoot().GetChildren())
    root.AddChild(object->Duplicate(DuplicateFlags::Geometry | DuplicateFlags::KeepId));
  root.UpdateTransform();
  root.Walk([&idInCopy](CZR_VyrnObject& object) {
    if (const auto known = idInCopy.find(object.GetId()); known != idInCopy.end()) object.SetId(known->second);
  });
  return sheet;
}

std::unique_ptr<CZR_VyrnPage> CZR_VyrnPage::Clone(CZR_VyrnDocument& document) const {
  auto page = std::make_unique<CZR_VyrnPage>(document);
  for (const ObjectPtr& object : m_root->GetChildren()) {
    page->m_root->AddChild(object->Duplicate(DuplicateFlags::Geometry));
  }
  page->m_root->UpdateTransform();
  PageExtras(*this).GiveTo(*page);
  page->m_color = m_color;
  page->m_regMarks = m_regMarks;
  page->showCanvas = showCanvas;
  if (m_canvasBackground) page->m_canvasBackground = m_canvasBackground->Duplicate(DuplicateFlags::Geometry);
  if (&document == &m_document) page->printed = SheetFor(*page, *this);
  return page;
}

bool CZR_VyrnPage::IsEmpty() const { return m_root->GetChildren().empty(); }

void CZR_VyrnPage::Changed() {
  m_root->SetModified();  // the stamp of the whole page
  m_document.Changed(Change::Pages);
}

void CZR_VyrnPage::SetNumber(std::int64_t number) {
  m_number = number;
  m_document.ReservePageNumber(number);
}

void CZR_VyrnPage::SetName(std::string_view name) {
  if (m_name == name) return;
  if (m_document.GetOpenAction()) m_document.GetOpenAction()->OnPagesChange();
  m_name = CZR_String(name);
  Changed();
}

void CZR_VyrnPage::SetColor(const CZR_Color& color) {
  if (m_color == color) return;
  if (m_document.GetOpenAction()) m_document.GetOpenAction()->OnPagesChange();
  m_color = color;
  Changed();
}

void CZR_VyrnPage::SetRegMarks(const PageRegMarks& marks) {
  if (m_regMarks == marks) return;
  if (m_document.GetOpenAction()) m_document.GetOpenAction()->OnPagesChange();
  m_regMarks = marks;
  Changed();
}

CZR_Color CZR_VyrnPage::NextLayerColor() { return CZR_Color(kLayerColors[nextLayerColor++ % kLayerColors.size()]); }

void CZR_VyrnPage::SetCanvasBackground(ObjectPtr object) {
  m_canvasBackground = std::move(object);
  m_root->SetModified();
}

void CZR_VyrnPage::SetScanBackground(ObjectPtr object) {
  m_scanBackground = std::move(object);
  m_root->SetModified();
}

// Every other number stays free, for a second part that a job makes of an object.
void CZR_VyrnPage::NumberObjects() {
  std::int64_t order = 0;
  m_root->Walk([&order](CZR_VyrnObject& object) { object.SetTreeOrder(order += 2); });
}

CZR_VyrnObject* CZR_VyrnPage::FindObjectBySerial(std::int64_t id) {
  return id == m_root->GetId() ? m_root.get() : m_objectsById.Find(id);
}

CZR_UndoAction_Vyrn* CZR_VyrnPage::GetOpenAction() const {
  CZR_UndoAction_Vyrn* const action = m_document.GetOpenAction();
  return action && m_document.GetPageIndex(*this) ? action : nullptr;
}

void CZR_VyrnPage::OnTreeChanges() {
  if (CZR_UndoAction_Vyrn* const action = GetOpenAction()) action->OnTreeChanges(*this);
}

void CZR_VyrnPage::OnObjectEnters(CZR_VyrnObject& object) {
  object.Walk([this](CZR_VyrnObject& each) { m_objectsById.Add(each); });
}

void CZR_VyrnPage::OnObjectsLeave(std::span<const ObjectPtr> objects) {
  for (const ObjectPtr& object : objects) {
    object->Walk([this](CZR_VyrnObject& each) { m_objectsById.Remove(each); });
  }
  m_selection.ForgetObjects(objects);
  m_snapGuides.Clear();
}
