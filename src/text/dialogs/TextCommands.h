// The rows of the Text menu.
#pragma once

#include "workspace/Command.h"

Commands ZR_TextCommands();
