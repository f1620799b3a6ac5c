#include "app/documents/Pages.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/Texts.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "workspace/LargeWork.h"

std::unique_ptr<CZR_VyrnPage> ZR_MakePage(CZR_VyrnDocument& document) {
  auto page = std::make_unique<CZR_VyrnPage>(document);
  page->showGuides = ZR_Settings<ViewSettings>().show_guidelines;
  return page;
}

void ZR_AddPage(CZR_VyrnDocument& document, std::string_view name, const CZR_Color& color) {
  EditScope edit(document, CZR_String(Text::kNewPage));
  document.AddPage(ZR_MakePage(document));
  ZR_EditPage(document, name, color);
  edit.Commit();
}

void ZR_EditPage(CZR_VyrnDocument& document, std::string_view name, const CZR_Color& color) {
  EditScope edit(document, CZR_String(Text::kPageProperties));
  document.GetCurrentPage()->SetName(name);
  document.GetCurrentPage()->SetColor(color);
  edit.Commit();
}

void ZR_MovePage(CZR_VyrnDocument& document, std::size_t from, std::size_t to) {
  if (to == from || to == from + 1) return;
  EditScope edit(document, CZR_String(Text::kMovePage));
  document.MovePage(from, to);
  edit.Commit();
}

void ZR_DeletePage(CZR_VyrnDocument& document) {
  if (!document.GetCurrentPage()) return;
  ZR_RunEdit(document, CZR_String(Text::kDeletePage), [&document] {
    document.DetachPage(*document.GetCurrentPage());
    if (document.GetPageCount() == 0) document.AddPage(ZR_MakePage(document));
    return true;
  });
}

// Names the copy of a page: "Card (Copy)", then "Card (Copy 2)", also if a copy is copied.
static CZR_String NameCopy(const CZR_VyrnDocument& document, const CZR_String& name) {
  constexpr std::string_view kCopy = " (Copy";
  const std::size_t mark = name.rfind(kCopy);
  const bool isCopy = mark != name.npos && name.find_first_not_of(" 0123456789)", mark + kCopy.size()) == name.npos;
  const CZR_String first = name.substr(0, isCopy ? mark : name.npos) + std::string(kCopy);
  CZR_String copy = first + ")";
  for (int number = 2; std::ranges::count(document.GetPages(), copy, &CZR_VyrnPage::GetName) > 0; ++number)
    copy = ZR_FormatText("%s %d)", first, number);
  return copy;
}

void ZR_DuplicatePage(CZR_VyrnDocument& document) {
  const CZR_VyrnPage* const page = document.GetCurrentPage();
  if (!page) return;
  ZR_RunEdit(document, CZR_String(Text::kDuplicatePage), [&] {
    document.AddPage(page->Clone(document)).SetName(NameCopy(document, page->GetName()));
    return true;
  });
}

void ZR_CopyPageToNewDocument(CZR_VyrnWorkspaceDialog& window) {
  const CZR_VyrnPage* const page = window.GetCurrentPage();
  if (!page) return;
  const CZR_VyrnDocument& old = page->GetDocument();
  auto document = std::make_unique<CZR_VyrnDocument>();
  document->InitDefaults();
  document->SetMat(old.GetMat());
  document->SetZoom(old.GetZoom());
  document->displayUnit = old.displayUnit;
  document->AddPage(page->Clone(*document)).SetName(page->GetName());
  window.AddDocument(std::move(document), CZR_VyrnDataList::Naming::Untitled);
  window.OnCurrentCutterChanged();
}

// Changes the mat as an edit. It does not count as an unsaved change in a new project on which nothing was drawn.
void ZR_EditMat(CZR_VyrnDocument& document, std::string_view undoName,
                const std::function<void(CZR_VyrnDocument&)>& change) {
  CZR_UndoManager_Vyrn& history = document.GetUndoManager();
  const bool isBlank = document.GetFilePath().IsEmpty() && !history.HasUnsavedChanges() &&
                       std::ranges::all_of(document.GetPages(), [](const auto& page) { return page->IsEmpty(); });
  EditScope edit(document, undoName);
  change(document);
  if (edit.Commit() && isBlank) history.MarkSaved();
}
