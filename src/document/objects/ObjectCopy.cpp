// Copies of objects, and of their attributes.
#include "document/objects/Copies.h"
#include "document/objects/ObjectOutput.h"

#include <algorithm>

#include "core/threads/Parallel.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"

ObjectPtr CZR_VyrnObject::CreateInstance() const { return std::make_unique<CZR_VyrnObject>(m_kind); }

// CopyFlags::Holes asks for the Pierce effect only: any other effect of the source is not copied then.
static CopyFlags WithoutOtherEffects(CopyFlags flags, const EffectPtr& effect) {
  const bool isWanted = HasAny(flags, CopyFlags::Effects) || !effect || effect->GetLook() == EffectLook::Holes;
  return isWanted ? flags : flags & ~CopyFlags::Holes;
}

// Results are copied, not built again: they would be built from another place when a group above has a matrix.
ObjectPtr CZR_VyrnObject::Duplicate(DuplicateFlags what, CopyFlags properties) const {
  ObjectPtr copy = CreateInstance();
  if (HasAny(what, DuplicateFlags::KeepId)) copy->m_id = m_id;
  if (m_extras) copy->NeedExtras().dataIds = m_extras->dataIds;
  const CopyFlags flags = WithoutOtherEffects(properties, GetOwn(Attributes::Effect)) | CopyFlags::Outline;
  ZR_ForEachAttribute([&](const auto& attribute) {
    if (ZR_IsDuplicated(attribute, flags)) copy->SetOwn(attribute, GetOwn(attribute));
  });
  if (!HasAny(what, DuplicateFlags::Geometry)) return copy;
  copy->m_transform = m_transform;
  copy->m_paths.AddPathCopies(m_paths);
  if (m_extras) CopyResultsTo(*copy);
  return copy;
}

void ZR_SortIds(std::span<ObjectPtr* const> objects) {
  std::vector<std::int64_t> ids(objects.size());
  std::ranges::transform(objects, ids.begin(), [](const ObjectPtr* object) { return (*object)->GetId(); });
  std::ranges::sort(ids);
  for (std::size_t i = 0; i < ids.size(); ++i) (*objects[i])->SetId(ids[i]);
}

std::vector<ObjectPtr> ZR_DuplicateAll(std::span<const CZR_VyrnObject* const> objects, DuplicateFlags what,
                                       CopyFlags properties) {
  constexpr std::size_t kPart = 1024;  // copies that one task makes
  // Other threads copy plain shapes only: texts and pictures have more than an outline, and groups come here again with
  // their members.
  std::vector<ObjectPtr> copies(objects.size());
  std::vector<ObjectPtr*> ofShapes;
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (objects.size() > kPart && objects[i]->GetKind() == ObjectKind::Shape) {
      ofShapes.push_back(&copies[i]);
    } else {
      copies[i] = objects[i]->Duplicate(what, properties);
    }
  }
  ZR_RunInParallel((ofShapes.size() + kPart - 1) / kPart, [&](std::size_t part) {
    for (std::size_t i = part * kPart; i < std::min(ofShapes.size(), (part + 1) * kPart); ++i)
      *ofShapes[i] = objects[std::size_t(ofShapes[i] - copies.data())]->Duplicate(what, properties);
  });
  if (!HasAny(what, DuplicateFlags::KeepId)) ZR_SortIds(ofShapes);
  return copies;
}

void CZR_VyrnObject::CopyResultsTo(CZR_VyrnObject& copy) const {
  const RareLook& look = copy.NeedExtras().look;
  const auto take = [&](ObjectPtr Extras::*slot, bool wanted) {
    const ObjectPtr& result = *m_extras.*slot;
    if (!result || !wanted) return;
    ObjectPtr twin = result->Duplicate(DuplicateFlags::Geometry);
    twin->m_effectOwner = &copy;
    *copy.m_extras.*slot = std::move(twin);
  };
  take(&Extras::styleObject, copy.GetOwn(Attributes::Style) != OutlineStyle::Normal);
  take(&Extras::effectObject, look.m_Effect != nullptr);
  take(&Extras::patternObject, look.m_PatternFill != nullptr);
}

// Mixed values are refused by the target, or are those of the first member.
template <class T>
static void CopyAttribute(const Attribute<T>& attribute, const CZR_VyrnObject& source, CZR_VyrnObject& target) {
  Common<T> all = source.Get(attribute);
  if (all.agreement == Agreement::None) return;
  if constexpr (std::is_same_v<T, PenPtr>) {
    if (source.GetStrokeType().value != StrokeType::Pen) all.value = nullptr;
  }
  target.Set(attribute, all.value);
}

void CZR_VyrnObject::CopyPropertiesTo(CZR_VyrnObject& target, CopyFlags flags) const {
  flags = WithoutOtherEffects(flags, GetEffect().value);
  ZR_ForEachAttribute([&](const auto& attribute) {
    // The limit of pointed corners goes with their type.
    const bool isLimit = attribute.id == AttributeId::ShadowMiter;
    const CopyFlags copied = isLimit ? Attributes::ShadowType.copied : attribute.copied;
    if (!HasAny(copied, flags | CopyFlags::Always)) return;
    if (!m_children.empty() && HasAny(copied, CopyFlags::LeavesOnly)) return;
    CopyAttribute(attribute, *this, target);
  });
}

void ZR_CopyLookTo(const CZR_VyrnObject& object, CZR_VyrnObject& target, CopyFlags flags) {
  ZR_ForEachAttribute([&](const auto& attribute) {
    if (HasAny(attribute.copied, flags) && attribute.id != AttributeId::DashPattern) {
      CopyAttribute(attribute, object, target);
    }
  });
}

void ZR_CopyStyleTo(const CZR_VyrnObject& object, CZR_VyrnObject& target) {
  const auto copy = [&](const auto&... attribute) { (CopyAttribute(attribute, object, target), ...); };
  using namespace Attributes;
  copy(Attributes::FillType, FillColor, Gradient, Attributes::StrokeType, StrokeColor, StrokePen, StrokeWidth,
       DashPattern, Attributes::CutDrawType);
  if (object.GetPatternFill().value) copy(PatternFill);
  if (!object.GetChildren().empty())
    copy(FillAlpha, StrokeAlpha, Attributes::StrokeCap, Attributes::StrokeJoin, StrokeMiter);
}

void ZR_CopyToolAndPresetTo(const CZR_VyrnObject& object, CZR_VyrnObject& target) {
  target.SetTool(object.GetTool().value);
  target.SetCutPreset(object.GetCutPreset().value);
}

ObjectPtr ZR_CreateOutlineObject(const CZR_VyrnObject& object, RenderFlags flags, bool withImages) {
  if (!object.IsGroup()) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    ZR_SetPathList(*shape, object.GetRenderPathList(flags), PathCopy::ResetOriginals);
    ZR_CopyFillingTo(object, *shape, flags);
    return shape;
  }
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  group->SetName(object.GetOwn(Attributes::Name));
  for (const ObjectPtr& child : object.GetChildren()) {
    if (withImages || child->GetKind() != ObjectKind::Image)
      group->AddChild(ZR_CreateOutlineObject(*child, flags, withImages));
  }
  return group;
}

void CZR_VyrnObject::ClearPaths() {
  m_paths.Clear();
  if (m_extras) m_extras->styleObject.reset();
  OnBoundsChanged();
  SetModified();
}

void CZR_VyrnObject::Clear() {
  ClearPaths();
  m_transform = {};
  m_selected = false;
  if (!m_extras) return;
  *m_extras = {.look = std::move(m_extras->look)};
  const auto drop = [this](const auto&... attribute) { (SetOwn(attribute, nullptr), ...); };
  drop(Attributes::CutPreset, Attributes::Effect, Attributes::PatternFill, Attributes::StrokePen, Attributes::Gradient);
}
