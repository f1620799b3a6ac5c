// Settings for all users of a machine. An administrator puts them where the desktop looks for such files, and who
// starts the program for the first time begins with them.
#pragma once

#include "core/files/Path.h"
#include "core/files/WriteResult.h"

CZR_Path ZR_GetMachineSettings();  // where they are, or would have to be
CZR_Path ZR_GetSharedSettings();   // this user's copy, for the administrator
// As they are now, without what belongs to this user alone: passwords, accounts and folders.
WriteResult ZR_CopySettingsToSharedLocation();
void ZR_BeginWithMachineSettings(const CZR_Path& own);  // unless there are own ones
