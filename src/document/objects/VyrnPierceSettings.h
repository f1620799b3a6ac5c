// Piercing: the effect that makes holes in equal steps along an outline.
#pragma once

#include "document/objects/EffectSettings.h"

class CZR_VyrnPierceSettings : public EffectSettings {
 public:
  explicit CZR_VyrnPierceSettings(double step = 0.05) : m_step(step) {}
  double GetStep() const { return m_step; }  // inches

  EffectLook GetLook() const override { return EffectLook::Holes; }
  bool Equals(const EffectSettings& other) const override;
  ObjectPtr Build(CZR_VyrnObject& source) const override;
  double GetWork(const CZR_VyrnObject& source) const override;

 private:
  double m_step;
};
