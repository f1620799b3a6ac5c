// How ink becomes curves.
#pragma once

// What a boundary does where two pixels of ink touch by a corner alone.
enum class TurnPolicy {
  Black,  // joins the ink
  White,  // joins the paper
  Left,
  Right,
  Minority,  // joins what is rarer around there
  Majority,
  Random  // but the same at the same place
};

constexpr double ZR_CornerThreshold(long percent) { return percent / 100.0 * 1.333; }

struct TraceOptions {
  TurnPolicy turnPolicy = TurnPolicy::Minority;
  long despeckleSize = 2;       // specks and holes of at most so many pixels go
  double cornerThreshold = 1;   // 0: nearly every vertex is a corner; from 4/3 up none is
  double curveTolerance = 0.2;  // in pixels: how far a merged curve may stray
  bool optimizeCurves = true;   // merges curves
};
