#include "document/objects/EffectSettings.h"

#include "document/objects/Attributes.h"

bool EffectSettings::BecomesOutline() const {
  return GetLook() == EffectLook::Areas || GetLook() == EffectLook::Stones;
}

// A result is built with a copy of the object's stroke and fill. Later, only those values go to it that can be seen of
// it: holes are black, and lines have no fill. The cut preview shows the colour or pen of any result that a pen draws.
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
      return look == EffectLook::Areas || look == EffectLook::Lines;  // of lines it is not seen, but was always kept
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
