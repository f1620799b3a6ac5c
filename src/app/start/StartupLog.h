// What the program says about itself: on the terminal, and in a file a day in the user's folder "Logs".
#pragma once

#include "core/files/Path.h"

void ZR_StartLog(const CZR_Path& folder);  // if the folder cannot be written, there is only the terminal's log
