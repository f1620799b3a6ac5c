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
const Command* ZR_FindCommand(Code code);  // also for the code of a list's entry; null: there is no such command

bool ZR_IsEnabled(const Command& command, const CommandState& state);
inline bool ZR_IsShown(const Command& command) { return !command.hasAddress || command.hasAddress(); }

// Runs a command, or does nothing if it is greyed. False: there is no such command or list entry, or what
// it needs is not installed.
bool ZR_RunCommand(CZR_VyrnWorkspaceUI& workspace, const CommandState& state, Code code);
