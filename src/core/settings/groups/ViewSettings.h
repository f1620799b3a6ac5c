// How the mat is shown, and what snaps.
#pragma once

#include "core/settings/Settings.h"

enum class Grips { Basic, Advanced };  // of the selection

struct ViewSettings {
#define KEYS "core/settings/groups/ViewKeys.inc"
#include "core/settings/groups/Members.inc"

  long minorGridGrey = 90, majorGridGrey = 82;  // percent: 0 is black, 100 white; from the configuration file
};
