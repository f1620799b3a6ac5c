// Adds the questions that imports and exports of other programs' formats ask.
#pragma once

#include "workspace/Command.h"

void ZR_AddCraftQuestions();  // call it after the rows were added; SVG gets its resolution from the settings
Commands ZR_CraftCommands();
