// What the program says about itself: on the terminal, and in a file a day in the user's folder "Logs".
#pragma once

#include "core/files/Path.h"

void ZR_StartLog(const CZR_Path& folder);  // a folder that cannot be written costs only the files
