// Stretches the selection between two arcs, or two roofs, through the corners of its box.
#pragma once

#include "effects/Warp.h"

struct CZR_VyrnFxBridgeWarpSettings {
  double topOffset = 0, bottomOffset = 0.1;  // inches, of the edges' middles, upwards
  double targetWidth = 1, targetHeight = 1;  // inches
  bool straight = false;                     // roofs
  bool syncOffsets = false;

  // Sets the bottom's offset so that both arcs have one centre, or both roofs one slope.
  void SyncBottomOffset(const CZR_DoubleRect& box);  // units: the selection's box
  void SyncTopOffset(const CZR_DoubleRect& box);
};

Warp ZR_MakeWarp(const CZR_VyrnFxBridgeWarpSettings& bridge, const CZR_DoubleRect& box);
