// How ink becomes curves.
#pragma once

// What happens where two pixels of ink touch only at a corner.
enum class TurnPolicy {
  Black,  // joins the ink
  White,  // joins the paper
  Left,
  Right,
  Minority,  // joins whichever is rarer around that place
  Majority,
  Random  // but always the same at the same place
};

constexpr double ZR_CornerThreshold(long percent) { return percent / 100.0 * 1.333; }

struct TraceOptions {
  TurnPolicy turnPolicy = TurnPolicy::Minority;
  long despeckleSize = 2;       // removes specks and holes of up to so many pixels
  double cornerThreshold = 1;   // 0: nearly every vertex becomes a corner; from 4/3 on none does
  double curveTolerance = 0.2;  // pixels: how far a joined curve may be from the original ones
  bool optimizeCurves = true;   // joins curves
};
