// Settings for all users of a machine. An administrator copies them to where the desktop looks for such files. Users
// who start the program for the first time begin with them.
#pragma once

#include "core/files/Path.h"
#include "core/files/WriteResult.h"

CZR_Path ZR_GetMachineSettings();  // where the machine's settings are, or would have to be
CZR_Path ZR_GetSharedSettings();   // this user's copy, for the administrator
// Writes the present settings, without those that belong to this user alone: passwords, accounts and folders.
WriteResult ZR_CopySettingsToSharedLocation();
void ZR_BeginWithMachineSettings(const CZR_Path& own);  // does nothing if this user has settings already
