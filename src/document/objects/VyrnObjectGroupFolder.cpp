#include "document/objects/VyrnObjectGroupFolder.h"

ObjectPtr CZR_VyrnObjectGroupFolder::ConvertToGroup() {
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  for (ObjectPtr& object : RemoveAllChildren(Leaving::InPlace)) group->AddChild(std::move(object));
  return group;
}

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
