// How objects are moved, scaled, turned and aligned.
#pragma once

#include "core/settings/Settings.h"

enum class DistributeOver { Mat, Selection, BackObject };
enum class MoveMode { Position, Offset };
enum class ScaleMode { Size, Percent };
enum class RotateType : int;  // document/objects/ObjectFlags.h

struct ArrangeSettings {
#define KEYS "core/settings/groups/ArrangeKeys.inc"
#include "core/settings/groups/Members.inc"

  // Only until the program ends.
  bool scale_stroke = false;
  MoveMode last_move_mode = MoveMode::Position;
  RotateType last_rotate_mode{};
  ScaleMode last_scale_mode = ScaleMode::Size;
  double last_rotate_angle = 0, last_rotate_skew = 0;  // degrees
};
