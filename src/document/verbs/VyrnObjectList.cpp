#include "document/verbs/VyrnObjectList.h"

#include <algorithm>

#include "document/DocumentHooks.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroup.h"

ObjectPtr CZR_VyrnObjectList::Group(Leaving how) {
  if (empty()) return nullptr;
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  group->SetName("<group>");
  group->SetLayerColor(back()->GetOwn(Attributes::LayerColor));
  std::vector<ObjectPtr> members;
  ZR_ForEachParent(*this, [&](CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children) {
    std::vector<ObjectPtr> taken = parent.RemoveChildren(children, how);
    std::ranges::move(taken, std::back_inserter(members));
  });
  const auto order = [](const ObjectPtr& member) { return member->GetTreeOrder(); };
  if (!std::ranges::is_sorted(members, {}, order)) std::ranges::stable_sort(members, {}, order);
  group->AddChildren(std::move(members));
  return group;
}

void CZR_VyrnObjectList::Ungroup() {
  CZR_VyrnObjectList emptied, split;
  for (CZR_VyrnObject* group : *this) {
    if (!group->IsGroup() || !group->GetParent()) continue;
    if (group->IsText()) {
      if (ZR_DocumentHooks().ungroupText && ZR_DocumentHooks().ungroupText(*group)) split.push_back(group);
      continue;
    }
    group->MoveChildrenTo(*group->GetParent());
    emptied.push_back(group);
  }
  ZR_ForEachParent(emptied, [](CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children) {
    parent.RemoveChildren(children, Leaving::InPlace);
  });
  if (!split.empty()) split.front()->GetPage()->DeleteObjects(split);
}
