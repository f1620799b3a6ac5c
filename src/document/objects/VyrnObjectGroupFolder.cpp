#include "document/objects/VyrnObjectGroupFolder.h"

ObjectPtr CZR_VyrnObjectGroupFolder::ConvertToGroup() {
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  for (ObjectPtr& object : RemoveAllChildren(Leaving::InPlace)) group->AddChild(std::move(object));
  return group;
}

static void RemoveEmptyFoldersIn(CZR_VyrnObject& container) {
  std::vector<CZR_VyrnObject*> empty;
  for (const ObjectPtr& child : container.GetChildren()) {
    if (child->GetKind() != ObjectKind::Folder) continue;
    RemoveEmptyFoldersIn(*child);
    if (child->GetChildren().empty()) empty.push_back(child.get());
  }
  container.RemoveChildren(empty, Leaving::InPlace);
}

void CZR_VyrnObjectGroupFolder::RemoveEmptySubfolders() { RemoveEmptyFoldersIn(*this); }

static void MoveObjectsTo(CZR_VyrnObject& from, CZR_VyrnObject& target) {
  for (ObjectPtr& child : from.RemoveAllChildren(Leaving::InPlace)) {
    if (child->GetKind() == ObjectKind::Folder) {
      MoveObjectsTo(*child, target);
    } else {
      target.AddChild(std::move(child));
    }
  }
}

void CZR_VyrnObjectGroupFolder::Flatten() { MoveObjectsTo(*this, *this); }
