// What tools, effects and their dialogs remember.
#pragma once

#include "core/settings/Settings.h"

enum class DistributeOver { Mat, Selection, BackObject };
enum class DropperSample { FillAndStroke, Fill, Stroke };
enum class PickerMode { Cmyk, Hsl, Rgb };  // of the colour picker
enum class TipShape { Round, Square };     // of brush and eraser
enum class MoveMode { Position, Offset };
enum class ScaleMode { Size, Percent };
enum class OffsetJoin : int;  // pathops/Offset.h
enum class RotateType : int;  // document/objects/ObjectFlags.h

struct ToolSettings {
#define KEYS "core/settings/groups/ToolKeys.inc"
#include "core/settings/groups/Members.inc"

  // Only until the program ends.
  bool scale_stroke = false, erase_inverse = false, spiral_clockwise = true;
  double spiral_turns = 3, spiral_divergence = 1, spiral_inner_radius = 0;  // the last in inches
  MoveMode last_move_mode = MoveMode::Position;
  RotateType last_rotate_mode{};
  ScaleMode last_scale_mode = ScaleMode::Size;
  double last_rotate_angle = 0, last_rotate_skew = 0;

  double GetWeldTolerance() const;  // units; 0: welded outlines keep all their nodes
};
