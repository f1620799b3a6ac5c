// Bends artwork into the flat pattern of a cup's side, so that it stands upright once it is wrapped around the cup.
#pragma once

#include "effects/Warp.h"

// Lengths are inches.
struct CZR_VyrnFxWrapperSettings {
  double topDiameter = 2.25, bottomDiameter = 1.5;
  double slantHeight = 2.25;  // from rim to rim
  bool addTemplate = true;    // adds the outline of the pattern
  double xOffset = 0, yOffset = 0;
  double xFactor = 1, yFactor = 1;  // of the artwork
  bool keepProportions = true;

  double GetHeight() const;  // upright; 0: no cup has these sizes
  void SetHeight(double height);
  void SetXFactor(double factor);
  void SetYFactor(double factor);
};

Warp ZR_MakeWarp(const CZR_VyrnFxWrapperSettings& cup, const CZR_DoubleRect& box);
