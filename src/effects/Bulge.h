// Fits the selection between four curves, each a side of its box pushed out or pulled in.
#pragma once

#include "effects/Warp.h"

struct CZR_VyrnFxBulgeSettings {
  struct Side {
    double offset = 0;  // inches: how far its middle is pushed outwards
    double curve = 0;   // percent of its length at which its handles stand: 0 is round, 50 pointed
  };
  // Top and bottom, or left and right.
  struct Pair {
    enum class Link : int { Independent, Parallel, Mirrored };
    using enum Link;

    Side first{}, second{};
    Link link = Independent;

    void Follow();  // if the sides are linked, the second takes its values from the first
  };

  Pair topBottom{}, leftRight{};
};

Warp ZR_MakeWarp(const CZR_VyrnFxBulgeSettings& bulge, const CZR_DoubleRect& box);
