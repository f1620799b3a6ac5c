#include "document/style/VyrnObjectStyle.h"

#include "document/objects/Copies.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObjectShape.h"
#include "draw/VyrnGradient.h"

CZR_VyrnObjectStyle::CZR_VyrnObjectStyle() : m_values(std::make_unique<CZR_VyrnObjectShape>()) {
  m_values->SetFillColor({});
  m_values->SetStrokeColor({});
  m_values->SetShadowType(ShadowType::Pointed);
  m_values->SetGradient(std::make_shared<CZR_VyrnGradient>());
}

void CZR_VyrnObjectStyle::ApplyTo(CZR_VyrnObject& object) const {
  ApplyStrokeTo(object);
  ApplyFillTo(object);
}

void CZR_VyrnObjectStyle::ApplyStrokeTo(CZR_VyrnObject& object) const {
  ZR_CopyLookTo(*m_values, object, CopyFlags::Stroke);
  if (keepsProportions) object.SetKeepAspectRatio(*keepsProportions);
}

void CZR_VyrnObjectStyle::ApplyAsLineTo(CZR_VyrnObject& object) const {
  ApplyStrokeTo(object);
  object.SetFillType(FillType::None);
}

void CZR_VyrnObjectStyle::ApplyFillTo(CZR_VyrnObject& object) const {
  ZR_CopyLookTo(*m_values, object, CopyFlags::Fill);
  if (m_values->GetFillType().value == FillType::Gradient) {
    ZR_FitGradient(object, m_values->GetGradient().value, &object.GetBounds());
  } else {
    object.SetGradient(nullptr);
  }
}

// New texts have no line: each letter would be engraved, and then cut round.
NewLooks::NewLooks() { texts.Get().SetStrokeType(StrokeType::None); }
