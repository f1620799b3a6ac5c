// Bends the selection around an ellipse: its width becomes a way along it, its height a distance from it.
#pragma once

#include "effects/Warp.h"

struct CZR_VyrnFxArchSettings {
  enum Position : int { Top, Right, Bottom, Left };  // of the selection's middle; at the bottom it still reads upright
  enum Alignment : int { Outside, Inside };

  double width = 3, height = 2;
  double offset = 0;  // outwards
  int position = Top;
  int alignment = Outside;
};

Warp ZR_MakeWarp(const CZR_VyrnFxArchSettings& arch, const CZR_DoubleRect& box);
