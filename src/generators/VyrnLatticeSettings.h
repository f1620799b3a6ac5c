// Lattice: two sets of parallel bars that cross. A shape keeps the bars inside it, or has them cut out.
#pragma once

#include "generators/GeneratedEffect.h"

enum class LatticeBars : unsigned { Horizontal = 1, Vertical = 2, Both = 3 };

struct CZR_VyrnLatticeSettings : EffectRecord<CZR_VyrnLatticeSettings> {
  double m_dWidth = 0.1, m_dGap = 0.3;  // inches
  double m_dAngle = 30, m_dRotate = 0;  // degrees: the slant of the vertical bars; the turn of all bars
  bool m_bInverse = false;
  LatticeBars m_nLineTypes = LatticeBars::Both;

  // Gives a shape for each set, with all bars that touch the box. The lattice is centred on the box.
  std::vector<ObjectPtr> BuildBars(const CZR_DoubleRect& box) const;

  double GetWork(const CZR_VyrnObject& source) const override;
  bool operator==(const CZR_VyrnLatticeSettings&) const = default;

 protected:
  ObjectPtr BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject& source) const override;
};
