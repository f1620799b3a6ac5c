// How the mat is shown, and what snaps.
#pragma once

#include "core/settings/Settings.h"

enum class Grips { Basic, Advanced };  // of the selection

struct ViewSettings {
#define KEYS "core/settings/groups/ViewKeys.inc"
#include "core/settings/groups/Members.inc"

  long grid_darkness = 90, subgrid_darkness = 82;  // percent; from the configuration file
};
