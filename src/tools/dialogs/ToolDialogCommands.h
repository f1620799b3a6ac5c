// The commands that open this folder's dialogs.
#pragma once

#include "workspace/Command.h"

Commands ZR_ToolDialogCommands();
