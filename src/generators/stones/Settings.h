// Rhinestones along an outline, or all over its inside.
#pragma once

#include "generators/GeneratedEffect.h"

enum class AutoSpacing : int { DecreaseOrIncrease, Decrease, Increase };

struct CZR_VyrnRhinestoneSettings : EffectRecord<CZR_VyrnRhinestoneSettings> {
  CZR_String stone{};                            // the name of the stone's shape
  double m_dStoneSize = 3.2, m_dSpacing = 2;     // millimetres: the diameter, and the gap between two stones
  bool m_bFill = false, m_bAutoSpacing = false;  // the latter changes the gap so that stones fill a closed outline
  AutoSpacing m_nAutoMode = AutoSpacing::DecreaseOrIncrease;
  std::int64_t m_nAutoThreshold = 50;  // how far it may change, in percent of the pitch

  // These have no effect, but files keep them.
  bool m_bOutline = true, m_bStagger = false, m_bCorner = false, m_bCornerFill = false, m_bAutoSpacingFill = true;
  int m_nFillPattern = 3, m_nOrigin = 1, m_nAutoModeFill = 0;
  double m_dStoneSizeFill = 3.2, m_dSpacingFill = 2, m_dOutlineSizeMm = 2;
  double m_dFadeLength = 0, m_dFadeGap = 4 / 25.4, m_dOriginX = 0, m_dOriginY = 0;
  std::int64_t m_nOutlineSize = 1, m_nFadeAmount = 30, m_nFillAngle = 0, m_nAutoThresholdFill = 30;

  double GetDiameter() const { return m_dStoneSize / 25.4 * kUnitsPerInch; }
  double GetPitch() const { return (m_dStoneSize + m_dSpacing) / 25.4 * kUnitsPerInch; }  // units between centres

  EffectLook GetLook() const override { return EffectLook::Stones; }
  double GetWork(const CZR_VyrnObject& source) const override;
  bool operator==(const CZR_VyrnRhinestoneSettings&) const = default;

 protected:
  ObjectPtr BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject& source) const override;
};
