// What the formats of other programs bring to the main window.
#pragma once

#include "workspace/Command.h"

void ZR_AddCraftQuestions();  // to the rows of DXF and PLT
Commands ZR_CraftCommands();
