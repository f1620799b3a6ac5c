// The commands that open this folder's dialogs.
#pragma once

#include "workspace/Command.h"

Commands ZR_PathDialogCommands();

// They are called as Command::run, whose number says nothing to them.
void ZR_OpenOffsetDialog(CZR_VyrnWorkspaceUI& workspace, long);
void ZR_OpenSimplifyDialog(CZR_VyrnWorkspaceUI& workspace, long);
void ZR_OpenNestDialog(CZR_VyrnWorkspaceUI& workspace, long);
