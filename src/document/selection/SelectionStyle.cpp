// One answer of all selected objects for each attribute, and one value for all of them.
#include <algorithm>

#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/VyrnSelection.h"

// Adds up the answers object by object and stops as soon as ZR_AddAnswer returns false. An empty
// selection gives a default Common.
template <class T>
Common<T> CZR_VyrnSelection::Get(const Attribute<T>& attribute) const {
  Common<T> all;
  for (const CZR_VyrnObject* object : m_objects) {
    if (!ZR_AddAnswer(attribute, all, object->Get(attribute))) break;
  }
  return all;
}

// The type_identity_t keeps the value out of type deduction: T comes from the attribute alone, so
// an int passed for a double attribute is converted.
template <class T>
void CZR_VyrnSelection::Set(const Attribute<T>& attribute, const std::type_identity_t<T>& value) {
  ForEach([&](CZR_VyrnObject& object) { object.Set(attribute, value); });
}

// The templates are defined in this .cpp file, so other files can link only to the types listed
// below. An attribute of a new type needs a line here.
#define INSTANTIATE(type)                                                     \
  template Common<type> CZR_VyrnSelection::Get(const Attribute<type>&) const; \
  template void CZR_VyrnSelection::Set(const Attribute<type>&, const std::type_identity_t<type>&);
INSTANTIATE(ClipMode)
INSTANTIATE(Compositing)
INSTANTIATE(RotateType)
INSTANTIATE(FillType)
INSTANTIATE(StrokeType)
INSTANTIATE(StrokeCap)
INSTANTIATE(StrokeJoin)
INSTANTIATE(CutDrawType)
INSTANTIATE(OutlineStyle)
INSTANTIATE(ShadowType)
INSTANTIATE(FillRule)
INSTANTIATE(std::int64_t)
INSTANTIATE(double)
INSTANTIATE(bool)
INSTANTIATE(CZR_String)
INSTANTIATE(CZR_Color)
INSTANTIATE(PivotPoint)
INSTANTIATE(GradientPtr)
INSTANTIATE(PenPtr)
INSTANTIATE(DashPtr)
INSTANTIATE(CutPresetPtr)
INSTANTIATE(EffectPtr)
#undef INSTANTIATE

Common<EffectPtr> CZR_VyrnSelection::GetCommonEffect(const std::type_info& kind) const {
  Common<EffectPtr> all;
  for (const CZR_VyrnObject* object : m_objects) {
    object->Walk([&](const CZR_VyrnObject& each) {
      const EffectPtr& effect = each.GetOwn(Attributes::Effect);
      // Objects without an effect, or with one of another kind, are passed over and do not make
      // the answer mixed. The null check must precede typeid, which throws on a null pointer to a
      // polymorphic type.
      if (!each.IsGroup() && effect && typeid(*effect) == kind)
        ZR_AddAnswer(Attributes::Effect, all, {effect, Agreement::Same});
    });
  }
  return all;
}

void CZR_VyrnSelection::SetGradientOver(const GradientPtr& gradient, GradientSpan span) {
  // Measured once, before any object changes, so that all are given the same box.
  const CZR_DoubleRect block = GetBounds();
  ForEach([&](CZR_VyrnObject& object) {
    ZR_FitGradient(object, gradient, span == GradientSpan::Block ? &block : nullptr);
  });
}

void CZR_VyrnSelection::SetGradientLine(Point from, Point to) {
  ForEach([&](CZR_VyrnObject& object) { ZR_SetGradientLine(object, from, to); });
}

void CZR_VyrnSelection::SetOutlineStyle(OutlineStyle style) {
  // The identity matrix moves nothing; the call is made for its Bake flag, and before the style is
  // set.
  if (ZR_HasShadow(style)) ApplyIdentityTransform(TransformFlags::Bake);
  SetStyle(style);
}

void CZR_VyrnSelection::ReversePaths() {
  ForEach([](CZR_VyrnObject& object) { ZR_ReversePaths(object); });
}

void CZR_VyrnSelection::ClosePaths() {
  ForEach([](CZR_VyrnObject& object) { ZR_ClosePaths(object); });
}

void CZR_VyrnSelection::RebuildEffects() {
  ForEach([](CZR_VyrnObject& object) { object.RebuildEffects(); });
}

void CZR_VyrnSelection::RemoveEffects() {
  ForEach([](CZR_VyrnObject& object) { ZR_RemoveEffects(object); });
}

bool CZR_VyrnSelection::HasEffects() const {
  // Stops at the first object with effects; an empty selection has none.
  return std::ranges::any_of(m_objects, [](const CZR_VyrnObject* object) { return ZR_HasEffects(*object); });
}
