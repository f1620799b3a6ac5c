// Bends the selection around an ellipse: what was its width now runs along the ellipse, and its height away from it.
#pragma once

#include "effects/Warp.h"

struct CZR_VyrnFxArchSettings {
  // Where the selection's middle goes, clockwise. At the bottom it still reads upright.
  enum class Position : int { Top, Right, Bottom, Left };
  enum class Alignment : int { Outside, Inside };  // the side of the ellipse on which the selection stands
  using enum Position;
  using enum Alignment;

  double width = 3, height = 2;  // inches, of the ellipse
  double offset = 0;             // inches, outwards
  Position position = Top;
  Alignment alignment = Outside;
};

Warp ZR_MakeWarp(const CZR_VyrnFxArchSettings& arch, const CZR_DoubleRect& box);
