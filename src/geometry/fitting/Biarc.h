// A curve as circular arcs and lines that follow it within one unit, for cutters that know arcs.
#pragma once

#include "geometry/bezier/CubicBezier.h"

struct ZR_BiarcSegment {
  Point start{}, end{};
  Point center{};
  double sweep = 0;       // radians, from x towards y; 0: a line
  double t0 = 0, t1 = 1;  // of the curve

  bool IsArc() const { return sweep != 0; }
};

enum class BiarcMode { Coarse, Precise };  // Coarse: arcs shorter than 10 units become lines

// At most 32, one after the other. None: no arcs fit a part of it.
std::optional<std::vector<ZR_BiarcSegment>> ZR_FitBiarcs(const CZR_CubicBezier& curve,
                                                         BiarcMode mode = BiarcMode::Coarse);
