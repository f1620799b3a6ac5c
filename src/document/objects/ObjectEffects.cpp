// What is built from an object, and stands for it or fills it.
#include <algorithm>
#include <utility>

#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectExtras.h"

static bool HasAnyShadow(int style) { return style == OutlineStyle::Shadow || style == OutlineStyle::ShadowBlackout; }

const CZR_VyrnObject* CZR_VyrnObject::GetEffectObject(EffectSet kinds) const {
  if (!m_extras || !m_extras->effectObject || !m_extras->look.m_Effect) return nullptr;
  return HasAny(m_extras->look.m_Effect->GetKind(), kinds) ? m_extras->effectObject.get() : nullptr;
}

CZR_VyrnObject* CZR_VyrnObject::GetEffectObject(EffectSet kinds) {
  return const_cast<CZR_VyrnObject*>(std::as_const(*this).GetEffectObject(kinds));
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
  // A letter's keeps its distance at any size; those of other outlines stretch with them.
  if (m_kind == ObjectKind::Glyph && HasAnyShadow(GetOwn(Attributes::Style))) RebuildShadow();
  const EffectPtr effect = GetOwn(Attributes::Effect);
  AdoptResult(&Extras::effectObject, nullptr);
  if (effect) AdoptResult(&Extras::effectObject, effect->Build(*this));
}

void CZR_VyrnObject::RemoveEffects(EffectSet kinds) {
  for (const ObjectPtr& child : m_children) child->RemoveEffects(kinds);
  const EffectPtr effect = GetOwn(Attributes::Effect);
  if (!IsGroup() && effect && HasAny(effect->GetKind(), kinds)) SetEffect(nullptr);
}

bool CZR_VyrnObject::HasEffects(EffectSet kinds) const {
  const EffectPtr& effect = GetOwn(Attributes::Effect);  // also when nothing could be built at this size
  if (!IsGroup() && effect && HasAny(effect->GetKind(), kinds)) return true;
  return std::ranges::any_of(m_children, [kinds](const ObjectPtr& child) { return child->HasEffects(kinds); });
}

// The matrix stays: the other results count from it.
void CZR_VyrnObject::TakeOutlineOf(ObjectPtr result) {
  m_paths.Clear();
  result->m_paths.MovePathsTo(m_paths);  // nodes that are selected stay so
  m_paths.TransformOriginals(result->m_transform);
  m_paths.TransformFromOriginals(GetAccumulatedMatrix());
  result->CopyFillingTo(*this, RenderFlags::None);
}

void CZR_VyrnObject::ApplyEffects() {
  for (const ObjectPtr& child : m_children) child->ApplyEffects();
  if (!m_extras) return;
  if (GetEffectObject(EffectSet::Rhinestones | EffectSet::Lattice)) {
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

CZR_VyrnObject::TextAndPath CZR_VyrnObject::GetTextAndPath() const {
  if (m_kind != ObjectKind::GroupPath || m_children.size() != 2) return {};
  for (const int text : {0, 1}) {
    if (m_children[text]->IsTextOnPath()) return {m_children[text].get(), m_children[1 - text].get()};
  }
  return {};
}

bool CZR_VyrnObject::CanServeAsTextPath() const { return GetRenderPathList(RenderFlags::All).GetPaths().size() == 1; }
