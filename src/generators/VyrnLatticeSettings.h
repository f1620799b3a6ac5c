// Two families of crossing bars, of which a shape keeps what lies inside it, or which are cut out of it.
#pragma once

#include "generators/GeneratedEffect.h"

enum class LatticeBars : unsigned { Horizontal = 1, Vertical = 2, Both = 3 };

struct CZR_VyrnLatticeSettings : EffectRecord<CZR_VyrnLatticeSettings> {
  double m_dWidth = 0.1, m_dGap = 0.3;  // inches
  double m_dAngle = 30, m_dRotate = 0;  // degrees: of the vertical bars alone; of all
  bool m_bInverse = false;
  LatticeBars m_nLineTypes = LatticeBars::Both;

  // A shape for each family, with the bars that reach the box. All bars together are centred on it.
  std::vector<ObjectPtr> BuildBars(const CZR_DoubleRect& box) const;

  double GetWork(const CZR_VyrnObject& source) const override;
  bool operator==(const CZR_VyrnLatticeSettings&) const = default;

 protected:
  ObjectPtr BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject& source) const override;
};
