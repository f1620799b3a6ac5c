// Shapes taken apart at their selected nodes, or else into their segments.
#pragma once

#include "pathops/Inputs.h"

enum class SplitError { None, TooManyNodes, TooSmall };  // more than two on a sub-path; nothing lies between or outside

struct SplitResult {
  SplitError error = SplitError::None;  // then nothing has changed
  ObjectList pieces{};                  // in the place of their objects
};
SplitResult ZR_SplitObjects(ObjectSpan objects);
