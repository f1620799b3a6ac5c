// Shapes taken apart at their selected nodes, or else into their segments.
#pragma once

#include "pathops/Inputs.h"

enum class SplitError { None, TooManyNodes, TooSmall };  // more than two on a sub-path; nothing lies between or outside

struct SplitPlan {
  SplitError error = SplitError::None;  // then there are no pieces
  Replacements changes{};               // the pieces take the place of their objects
};
SplitPlan ZR_PlanSplitting(ObjectSpan objects);  // only reads
