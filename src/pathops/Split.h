// Shapes taken apart at their selected nodes, or into their segments when no node is selected in any. A closed sub-path
// is opened at a single node.
#pragma once

#include "pathops/Inputs.h"

enum class SplitError { None, TooManyNodes, TooSmall };  // more than two on a sub-path; nothing is parted

struct SplitPlan {
  SplitError error = SplitError::None;  // then there are no pieces
  Replacements changes{};               // the pieces take the place of their objects
};
SplitPlan ZR_PlanSplitting(ObjectSpan objects);  // only reads
