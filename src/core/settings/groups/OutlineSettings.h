// How outlines are simplified, offset, filled, bent and weeded: what the dialogs remember.
#pragma once

#include "core/settings/Settings.h"

enum class OffsetJoin : int;  // pathops/Offset.h

struct OutlineSettings {
#define KEYS "core/settings/groups/OutlineKeys.inc"
#include "core/settings/groups/Members.inc"

  double GetWeldTolerance() const;  // units; 0: welded outlines keep all their nodes
};
