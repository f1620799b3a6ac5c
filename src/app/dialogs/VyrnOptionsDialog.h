// The window of the options: its panes work on a copy of the settings, until OK.
#pragma once

#include "core/Unit.h"

bool ZR_AskForOptions(Unit unit);  // lengths are shown in that unit. False: cancelled
