// What the drawing tools remember.
#pragma once

#include "core/settings/Settings.h"

enum class DropperSample { FillAndStroke, Fill, Stroke };
enum class TipShape { Round, Square };  // of brush and eraser

struct ToolSettings {
#define KEYS "core/settings/groups/ToolKeys.inc"
#include "core/settings/groups/Members.inc"

  // Only until the program ends.
  bool erase_inverse = false, spiral_clockwise = true;
  double spiral_turns = 3, spiral_divergence = 1;  // a divergence of 1: all turns are equally far apart
  double spiral_inner_radius = 0;                  // inches
};
