// The cut of a jigsaw puzzle: its border, and wavy lines with a knob on each side of a piece.
#pragma once

#include "generators/Generated.h"

struct CZR_VyrnPuzzleSettings {
  static constexpr std::int64_t kMostPieces = 200;  // in each direction

  double m_dWidth = 1, m_dHeight = 1, m_dCornerRadius = 0;  // inches
  std::int64_t m_nRows = 2, m_nColumns = 2;
  // A mere number: 0 makes all pieces alike, 10 is usual, and beyond a few hundred it changes hardly anything.
  double variance = 10;
};

Generated ZR_BuildPuzzle(const CZR_VyrnPuzzleSettings& settings, unsigned seed);  // the same seed gives the same puzzle
