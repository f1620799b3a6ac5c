#include "document/objects/ObjectEffects.h"

#include <algorithm>

#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/ObjectOutput.h"

CZR_VyrnObject* CZR_VyrnObject::GetEffectObject() {
  return m_extras && m_extras->look.m_Effect ? m_extras->effectObject.get() : nullptr;
}

EffectLook ZR_GetEffectLook(const CZR_VyrnObject& object) {
  return object.GetEffectObject() ? object.GetOwn(Attributes::Effect)->GetLook() : EffectLook::None;
}

CZR_VyrnObject* ZR_GetEffectThatFollows(CZR_VyrnObject& object, AttributeId attribute) {
  CZR_VyrnObject* const result = object.GetEffectObject();
  return result && object.GetOwn(Attributes::Effect)->Follows(attribute) ? result : nullptr;
}

CZR_VyrnObject* CZR_VyrnObject::GetStyleObject() const { return m_extras ? m_extras->styleObject.get() : nullptr; }
CZR_VyrnObject* CZR_VyrnObject::GetPatternObject() const { return m_extras ? m_extras->patternObject.get() : nullptr; }

// A result is built where it is seen; from then on it lies in the object's coordinates.
void CZR_VyrnObject::AdoptResult(ObjectPtr Extras::*slot, ObjectPtr result) {
  if (!result && !m_extras) return;
  if (result) {
    result->m_effectOwner = this;
    result->TakeMatrix(GetAccumulatedMatrix().GetInverse());
  }
  NeedExtras().*slot = std::move(result);
  OnBoundsChanged();
}

void CZR_VyrnObject::BuildResults() {
  Walk([](CZR_VyrnObject& object) {
    if (object.IsGroup()) return;
    object.RebuildShadow();
    object.BuildPattern();
  });
  RebuildEffects();
}

void CZR_VyrnObject::BuildPattern() {
  const EffectPtr pattern = GetOwn(Attributes::PatternFill);
  if (!pattern && !m_extras) return;
  NeedExtras().patternObject = pattern ? pattern->Build(*this) : nullptr;
  if (m_extras->patternObject) m_extras->patternObject->m_effectOwner = this;
}

void CZR_VyrnObject::RebuildEffects() {
  for (const ObjectPtr& child : m_children) child->RebuildEffects();
  if (IsGroup()) return;
  // A letter's shadow is as wide as it says at any size, so it is built again. The shadows of other outlines stretch.
  if (m_kind == ObjectKind::Glyph && ZR_HasShadow(GetOwn(Attributes::Style))) RebuildShadow();
  const EffectPtr effect = GetOwn(Attributes::Effect);
  AdoptResult(&Extras::effectObject, nullptr);
  if (effect) AdoptResult(&Extras::effectObject, effect->Build(*this));
}

void ZR_RemoveEffects(CZR_VyrnObject& object, RenderFlags which) {
  for (const ObjectPtr& child : object.GetChildren()) ZR_RemoveEffects(*child, which);
  const EffectPtr effect = object.GetOwn(Attributes::Effect);
  if (!object.IsGroup() && effect && effect->IsAmong(which)) object.SetEffect(nullptr);
}

bool ZR_HasEffects(const CZR_VyrnObject& object) {
  if (!object.IsGroup() && object.GetOwn(Attributes::Effect))
    return true;  // also when nothing could be built at this size
  return std::ranges::any_of(object.GetChildren(), [](const ObjectPtr& child) { return ZR_HasEffects(*child); });
}

// Takes the outline of a result, and keeps its own matrix: the other results lie in its coordinates.
void CZR_VyrnObject::TakeOutlineOf(ObjectPtr result) {
  m_paths.Clear();
  result->m_paths.MovePathsTo(m_paths);  // nodes that are selected stay so
  m_paths.TransformOriginals(result->m_transform);
  m_paths.TransformFromOriginals(GetAccumulatedMatrix());
  ZR_CopyFillingTo(*result, *this, RenderFlags::None);
}

void CZR_VyrnObject::ApplyEffects() {
  for (const ObjectPtr& child : m_children) child->ApplyEffects();
  if (!m_extras) return;
  if (GetEffectObject() && m_extras->look.m_Effect->BecomesOutline()) {
    TakeOutlineOf(std::move(m_extras->effectObject));
    m_extras->look.m_Effect = nullptr;
  } else if (m_extras->styleObject) {
    TakeOutlineOf(std::move(m_extras->styleObject));
  } else {
    return;
  }
  SetOwn(Attributes::Style, OutlineStyle::Normal);
  m_extras->styleObject.reset();
  SetModified();
  OnBoundsChanged();
}

TextAndPath ZR_GetTextAndPath(const CZR_VyrnObject& object) {
  if (object.GetKind() != ObjectKind::GroupPath || object.GetChildren().size() != 2) return {};
  for (const int text : {0, 1}) {
    if (object.GetChildren()[text]->IsTextOnPath())
      return {object.GetChildren()[text].get(), object.GetChildren()[1 - text].get()};
  }
  return {};
}

bool ZR_CarriesText(const CZR_VyrnObject& object) {
  const CZR_VyrnObject* const group = object.GetParent();
  return group && group->GetKind() == ObjectKind::GroupPath && !object.IsText();
}

bool ZR_CanServeAsTextPath(const CZR_VyrnObject& object) {
  return object.GetRenderPathList(RenderFlags::All).GetPaths().size() == 1;
}
