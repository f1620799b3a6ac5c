// The commands around cutting: tiles, weeding lines, the cutter's settings.
#pragma once

#include "workspace/Command.h"

Commands ZR_CutToolCommands();
void ZR_AddCutToolDialogs();  // puts the windows for cutting and for the cutter's settings into ZR_CutDialogs
