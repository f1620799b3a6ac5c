// Holes in equal steps along an outline.
#pragma once

#include "document/objects/EffectSettings.h"
#include "document/objects/VyrnObjectShape.h"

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

class CZR_VyrnObjectPierce : public CZR_VyrnObjectShape {
 public:
  CZR_VyrnObjectPierce() : CZR_VyrnObjectShape(ObjectKind::Pierce) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectPierce>(); }
  void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const override;
  bool Build(const CZR_VyrnObject& source, const CZR_VyrnPierceSettings& settings);  // false: no step
};
