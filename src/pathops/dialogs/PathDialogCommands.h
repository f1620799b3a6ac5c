// The commands that open this folder's dialogs.
#pragma once

#include "workspace/Command.h"

Commands ZR_PathDialogCommands();

void ZR_OpenOffsetDialog(CZR_VyrnWorkspaceUI& workspace, long);
void ZR_OpenSimplifyDialog(CZR_VyrnWorkspaceUI& workspace, long);
void ZR_OpenNestDialog(CZR_VyrnWorkspaceUI& workspace, long);
