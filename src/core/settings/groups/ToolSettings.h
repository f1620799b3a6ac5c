// What tools, effects and their dialogs remember.
#pragma once

#include "core/settings/Settings.h"

struct ToolSettings {
#define KEYS "core/settings/groups/ToolKeys.inc"
#include "core/settings/groups/Members.inc"

  // Only until the program ends.
  bool scale_stroke = false, erase_inverse = false, spiral_clockwise = true, last_scale_proportions = false;
  double spiral_turns = 3, spiral_divergence = 1, spiral_inner_radius = 0;  // the last in inches
  int last_move_mode = 0, last_rotate_mode = 0, last_scale_mode = 0;
  double last_rotate_angle = 0, last_rotate_skew = 0;
};
