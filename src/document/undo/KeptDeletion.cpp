#include "document/undo/KeptDeletion.h"

#include <ranges>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

void KeptDeletion::Delete(CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children) {
  Part part{parent.GetPage() ? parent.GetPage()->GetNumber() : -1, parent.GetId(), {}, {}};
  for (CZR_VyrnObject* child : children) child->SetMarked(true);
  for (std::size_t place = 0; place < parent.GetChildren().size(); ++place) {
    if (parent.GetChild(place)->IsMarked()) part.places.push_back(place);
  }
  part.children = parent.RemoveChildren(children, Leaving::WithOwnMatrix);
  m_parts.push_back(std::move(part));
}

static CZR_VyrnObject* FindParent(const CZR_VyrnDocument& document, std::int64_t page, std::int64_t parent) {
  CZR_VyrnPage* const there = document.FindPageByNumber(page);
  return there ? there->FindObjectBySerial(parent) : nullptr;
}

// A parent may have been deleted after its children.
void KeptDeletion::Undo(CZR_VyrnDocument& document) {
  for (Part& part : std::views::reverse(m_parts)) {
    CZR_VyrnObject* const parent = FindParent(document, part.page, part.parent);
    if (!parent) continue;
    std::vector<PlacedChild> children;
    children.reserve(part.children.size());
    for (std::size_t i = 0; i < part.children.size(); ++i) {
      children.push_back({part.places[i], std::move(part.children[i])});
    }
    part.children.clear();
    parent->PutBackChildren(std::move(children));
  }
}

void KeptDeletion::Redo(CZR_VyrnDocument& document) {
  for (Part& part : m_parts) {
    CZR_VyrnObject* const parent = FindParent(document, part.page, part.parent);
    if (!parent) continue;
    std::vector<CZR_VyrnObject*> children;
    children.reserve(part.places.size());
    for (const std::size_t place : part.places) children.push_back(parent->GetChild(place));
    std::erase(children, nullptr);  // a damaged file has left something else
    part.children = parent->RemoveChildren(children, Leaving::WithOwnMatrix);
  }
}
