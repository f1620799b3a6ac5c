#include "document/objects/VyrnObjectGroup.h"

#include <ranges>

#include "document/objects/Copies.h"

ObjectPtr CZR_VyrnObjectGroup_Base::Duplicate(DuplicateFlags what, CopyFlags properties) const {
  ObjectPtr copy = CreateInstance();
  if (HasAny(what, DuplicateFlags::KeepId)) copy->SetId(GetId());
  ZR_ForEachAttribute([&](const auto& attribute) {
    const bool keepsOwn = attribute.group != Answers::Members;
    if (keepsOwn && ZR_IsDuplicated(attribute, properties)) copy->SetOwn(attribute, GetOwn(attribute));
  });
  std::vector<const CZR_VyrnObject*> members;
  members.reserve(GetChildren().size());
  for (const ObjectPtr& child : GetChildren()) members.push_back(child.get());
  copy->AddChildren(ZR_DuplicateAll(members, what, properties));
  if (HasAny(what, DuplicateFlags::Geometry)) {
    copy->SetMatrix(GetTransform(), TransformFlags::Store | TransformFlags::MatrixOnly);
  }
  return copy;
}

const CZR_DoubleRect& CZR_VyrnObjectGroup::GetBounds() const {
  if (!GetOwn(Attributes::PrintCutGroup)) return CZR_VyrnObject::GetBounds();
  for (const ObjectPtr& child : std::views::reverse(GetChildren())) {
    const bool printed =
        child->GetKind() == ObjectKind::Image && child->GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutPrint;
    if (!printed) return child->GetBounds();
  }
  return CZR_VyrnObject::GetBounds();
}
