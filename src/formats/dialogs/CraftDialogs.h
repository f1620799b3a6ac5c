// What the formats of other programs bring to the main window.
#pragma once

#include "workspace/Command.h"

void ZR_AddCraftQuestions();  // to the rows that are there; SVG gets its resolution from the settings
Commands ZR_CraftCommands();
