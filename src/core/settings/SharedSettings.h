// A copy of the user's settings in the shared folder.
#pragma once

#include "core/files/Path.h"

CZR_Path ZR_GetSharedSettings();
bool ZR_CopySettingsToSharedLocation();  // as they are now. They hold passwords: a new copy is for this user alone
