// The commands of print and cut, and the dialogs that the launcher asks for.
#pragma once

#include "workspace/Command.h"

Commands ZR_PrintCutCommands();
void ZR_AddPrintCutDialogs();  // at the start
