#include "document/VyrnObjectList.h"

#include <algorithm>
#include <unordered_map>

#include "document/objects/VyrnObjectGroup.h"

ObjectPtr CZR_VyrnObjectList::Group() {
  if (empty()) return nullptr;
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  const CZR_Color layerColor = back()->GetOwn(Attributes::LayerColor);

  std::unordered_map<CZR_VyrnObject*, std::vector<CZR_VyrnObject*>> byParent;
  for (CZR_VyrnObject* object : *this) {
    if (object->GetParent()) byParent[object->GetParent()].push_back(object);
  }
  std::vector<ObjectPtr> members;
  for (const auto& [parent, children] : byParent) {
    std::ranges::move(parent->RemoveChildren(children, Leaving::InPlace), std::back_inserter(members));
  }
  std::ranges::stable_sort(members, {}, [](const ObjectPtr& member) { return member->GetTreeOrder(); });
  for (ObjectPtr& member : members) group->AddChild(std::move(member));
  group->SetName("<group>");
  group->SetLayerColor(layerColor);
  return group;
}

void CZR_VyrnObjectList::Ungroup() {
  for (CZR_VyrnObject* group : *this) {
    CZR_VyrnObject* const parent = group->GetParent();
    if (!group->IsGroup() || group->IsText() || !parent) continue;
    const CZR_Matrix outer = parent->GetAccumulatedMatrix();
    for (ObjectPtr& member : group->RemoveAllChildren(Leaving::InPlace)) {
      CZR_VyrnObject* const added = parent->AddChild(std::move(member));
      // They came with the matrices of all groups above, which now act on them again.
      if (!outer.IsIdentity()) added->Transform(outer.GetInverse(), TransformFlags::Store);
    }
    group->RemoveFromParent();
  }
}
