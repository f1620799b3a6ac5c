// Shadows: the outline grown outwards. Blackouts: outlines without holes.
#include "document/DocumentHooks.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/ObjectOutput.h"
#include "geometry/PageUnits.h"

// Drawing, on any thread, only reads the marks.
static void MarkHoles(const CZR_VyrnObject& object) {
  if (ZR_IsBlackout(object)) object.GetRenderPathList(RenderFlags::Style).MarkInnerPaths();
}

void CZR_VyrnObject::RebuildShadow() {
  AdoptResult(&Extras::styleObject, nullptr);
  if (ZR_HasShadow(GetOwn(Attributes::Style)) && m_paths.GetPointCount() > 0) {
    ShadowShape shape{.distance = GetOwn(Attributes::ShadowSize) * kUnitsPerInch,
                      .corner = GetOwn(Attributes::ShadowType)};
    if (shape.corner == ShadowType::Pointed) shape.limit = GetOwn(Attributes::ShadowMiter);
    if (ZR_DocumentHooks().shadow) AdoptResult(&Extras::styleObject, ZR_DocumentHooks().shadow(*this, shape));
  }
  MarkHoles(*this);
}

void CZR_VyrnObject::RecomputeBoundsFromPaths() {
  MarkHoles(*this);
  SetModified();
  OnBoundsChanged();
}

void CZR_VyrnObject::ClearStyle() {
  if (GetOwn(Attributes::Style) == OutlineStyle::Normal) return;
  if (GetStyleObject()) {
    const bool blackout = ZR_IsBlackout(*this);
    TakeOutlineOf(std::move(m_extras->styleObject));
    if (blackout) m_paths.RemoveInnerPaths();
  }
  SetOwn(Attributes::Style, OutlineStyle::Normal);
  SetModified();
  OnBoundsChanged();
}
