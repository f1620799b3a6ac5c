#include "document/objects/EffectSettings.h"

#include "document/objects/Attributes.h"

bool EffectSettings::BecomesOutline() const {
  return GetLook() == EffectLook::Areas || GetLook() == EffectLook::Stones;
}

bool EffectSettings::Follows(AttributeId attribute) const {
  const EffectLook look = GetLook();
  switch (attribute) {
    case AttributeId::StrokeColor:
    case AttributeId::StrokePen:
    case AttributeId::CutDrawType:
      return true;
    case AttributeId::StrokeType:
      return look != EffectLook::Holes;
    case AttributeId::FillType:
      return look == EffectLook::Areas || look == EffectLook::Lines;
    case AttributeId::FillColor:
    case AttributeId::PatternFill:
      return look == EffectLook::Areas;
    case AttributeId::StrokeWidth:
    case AttributeId::StrokeAlpha:
      return look == EffectLook::Lines;
    default:
      return false;
  }
}

bool EffectSettings::IsAmong(RenderFlags results) const {
  return HasAny(results, GetLook() == EffectLook::Holes ? RenderFlags::Holes : RenderFlags::Effects);
}
