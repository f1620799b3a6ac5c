// Every command of the program: each theme's rows in one table, found by code.
#pragma once

#include "workspace/Command.h"

// The rows of this folder, a file a theme. A folder with dialogs brings its own.
Commands ZR_FileCommands();
Commands ZR_EditCommands();
Commands ZR_ArrangeCommands();
Commands ZR_ObjectCommands();
Commands ZR_EffectCommands();
Commands ZR_PathCommands();
Commands ZR_ViewCommands();
Commands ZR_PageCommands();
Commands ZR_MatSizeCommands();
Commands ZR_MaterialSizeCommands();
Commands ZR_CutterCommands();
Commands ZR_WindowCommands();

std::span<const Commands> ZR_AllCommands();
const Command* ZR_FindCommand(Code code);  // a row of its own, or the list it may be in; null: there is none

bool ZR_IsEnabled(const Command& command, const CommandState& state);
inline bool ZR_IsShown(const Command& command) { return !command.hasAddress || command.hasAddress(); }

// False: there is no such command, also beyond the end of a list, or its work is not to be had. One that is greyed does
// nothing.
bool ZR_RunCommand(CZR_VyrnWorkspaceUI& workspace, const CommandState& state, Code code);
