// Fields of effects whose values depend on one another.
#pragma once

#include "effects/BridgeWarp.h"
#include "effects/Bulge.h"
#include "effects/Warps.h"
#include "effects/Wrapper.h"
#include "ui/FieldsDialog.h"

// The wrapper's settings, and which measures its boxes show. Only this effect's values are remembered.
struct WrapperFields : CZR_VyrnFxWrapperSettings {
  enum class RimMode : int { Diameter, Radius, Circumference };
  enum class HeightMode : int { Slant, Upright };
  using enum RimMode;
  using enum HeightMode;

  WrapperFields();
  void Remember() const;

  RimMode topMode = Diameter, bottomMode = Diameter;
  HeightMode heightMode = Slant;
};

// `box` is the selection's, in units: the bridge proposes its size.
void ZR_AddFields(FieldsDialog& dialog, CZR_VyrnFxBulgeSettings& bulge, const CZR_DoubleRect& box);
void ZR_AddFields(FieldsDialog& dialog, CZR_VyrnFxBridgeWarpSettings& bridge, const CZR_DoubleRect& box);
void ZR_AddFields(FieldsDialog& dialog, CZR_VyrnFx3dRotateSettings& turn, const CZR_DoubleRect& box);
void ZR_AddFields(FieldsDialog& dialog, WrapperFields& cup, const CZR_DoubleRect& box);
