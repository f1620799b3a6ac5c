#include "document/undo/KeptObjects.h"

#include <ranges>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"

void KeptObjects::NoteAdded(CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children) {
  Part& part = m_parts.emplace_back(Part{parent.GetPage() ? parent.GetPage()->GetNumber() : -1, parent.GetId()});
  for (CZR_VyrnObject* child : children) child->SetMarked(true);
  for (std::size_t place = 0; place < parent.GetChildren().size(); ++place) {
    CZR_VyrnObject& child = *parent.GetChild(place);
    if (!child.IsMarked()) continue;
    child.SetMarked(false);
    part.ids.push_back(child.GetId());
    part.places.push_back(place);
  }
}

void KeptObjects::Delete(CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children) {
  NoteAdded(parent, children);
  m_parts.back().children = parent.RemoveChildren(children, Leaving::WithOwnMatrix);
}

static CZR_VyrnObject* Find(const CZR_VyrnDocument& document, std::int64_t page, std::int64_t id) {
  CZR_VyrnPage* const there = document.FindPageByNumber(page);
  return there ? there->FindObjectBySerial(id) : nullptr;
}

// Goes backwards: a parent may have been deleted after its children, and must be back before them.
void KeptObjects::PutBack(CZR_VyrnDocument& document) {
  for (Part& part : std::views::reverse(m_parts)) {
    CZR_VyrnObject* const parent = Find(document, part.page, part.parent);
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

void KeptObjects::TakeOut(CZR_VyrnDocument& document) {
  for (Part& part : m_parts) {
    CZR_VyrnObject* const parent = Find(document, part.page, part.parent);
    if (!parent) continue;
    std::vector<CZR_VyrnObject*> children;
    children.reserve(part.ids.size());
    for (const std::int64_t id : part.ids) children.push_back(Find(document, part.page, id));
    std::erase(children, nullptr);  // a damaged file has left something else
    part.children = parent->RemoveChildren(children, Leaving::WithOwnMatrix);
  }
}
