#include "project/Joining.h"

#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/undo/PageExtras.h"

namespace {

using enum Format;

enum class Joining { NewPage, InPlaceOfEmptyPage, IntoCurrentPage };

Joining HowToJoin(const CZR_VyrnDocument& document, Format format, EmptyPage emptyPage, bool isFirst) {
  if (!isFirst || format == V1) return Joining::NewPage;
  const CZR_VyrnPage* const only = document.GetPageCount() == 1 ? document.GetPage(0) : nullptr;
  const bool replaces = emptyPage == EmptyPage::GivesWay || HasAny(format, V3 | V3Old);  // version 3 always did
  if (replaces && only && only->IsEmpty()) return Joining::InPlaceOfEmptyPage;
  const bool merges = emptyPage == EmptyPage::Stays && HasAny(format, kFrom4);
  return merges && document.GetCurrentPage() ? Joining::IntoCurrentPage : Joining::NewPage;
}

void MoveIntoCurrentPage(CZR_VyrnDocument& document, CZR_VyrnPage& page, Format format) {
  CZR_VyrnObject& root = document.GetCurrentPage()->GetRoot();
  if (format == V4) return page.GetRoot().MoveChildrenTo(root);
  auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  folder->SetName(document.GetName());
  page.GetRoot().MoveChildrenTo(*root.AddChild(std::move(folder)));
}

// Makes a page in the document, and moves all there that is on the old one: a page cannot change its document. The old
// one is deleted afterwards, so its backgrounds are taken from it, too.
std::unique_ptr<CZR_VyrnPage> Adopt(CZR_VyrnDocument& document, CZR_VyrnPage& old) {
  auto page = std::make_unique<CZR_VyrnPage>(document);
  page->SetColor(old.GetColor());
  page->SetRegMarks(old.GetRegMarks());
  PageExtras(old).GiveTo(*page);
  page->showCanvas = old.showCanvas;
  page->nextLayerColor = old.nextLayerColor;
  page->SetCanvasBackground(std::move(const_cast<ObjectPtr&>(old.GetCanvasBackground())));
  page->SetScanBackground(std::move(const_cast<ObjectPtr&>(old.GetScanBackground())));
  const std::vector<std::int64_t> selected = old.GetSelection().GetSerials();  // moving objects deselects them
  old.GetRoot().MoveChildrenTo(page->GetRoot());
  std::vector<CZR_VyrnObject*> objects;
  for (const std::int64_t id : selected) objects.push_back(page->FindObjectBySerial(id));
  page->GetSelection().Add(objects);
  return page;
}

}  // namespace

void ZR_JoinDocument(CZR_VyrnDocument& document, CZR_VyrnDocument& project, Format format, EmptyPage emptyPage) {
  for (std::size_t i = 0; i < project.GetPageCount(); ++i) {
    CZR_VyrnPage& old = *project.GetPage(i);
    const Joining how = HowToJoin(document, format, emptyPage, i == 0);
    if (how == Joining::IntoCurrentPage) {
      MoveIntoCurrentPage(document, old, format);
      continue;
    }
    std::unique_ptr<CZR_VyrnPage> page = Adopt(document, old);
    page->SetName(old.GetName() + project.pageNameSuffix);
    if (how == Joining::InPlaceOfEmptyPage) {
      document.ReplacePage(std::move(page), document.GetPage(0)->GetNumber());
    } else {
      document.AddPage(std::move(page));
    }
  }
  project.DeleteAllPages();
}
