// A rectangle with round corners that is made wider or higher: its corners keep their radius, as those of a card or a
// price tag should.
#pragma once

#include <span>
#include <utility>
#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObject;

class RoundCorners {
 public:
  // Notes the radii of those objects that are rectangles with round corners, before the factors stretch them. It notes
  // none where all grows in proportion: then the corners do, too.
  RoundCorners(std::span<CZR_VyrnObject* const> objects, Point factors);
  bool AreAny() const { return !m_radii.empty(); }
  void Restore() const;  // afterwards; a small rectangle gets what its sides leave room for

 private:
  std::vector<std::pair<CZR_VyrnObject*, double>> m_radii;  // units
};
