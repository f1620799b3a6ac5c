// Folders that belong to one run of the program each. Beside them lie those of other runs, also on other machines that
// share the user's home or documents.
#pragma once

#include "core/files/Path.h"

CZR_String ZR_GetRunName();                     // of this run's folders, and of no other run's
bool ZR_HoldRunFolder(const CZR_Path& folder);  // makes it, for this user only, and holds it until the program ends
// Nobody needs it: its run has held it and does so no more. What cannot be told, as on another machine, has ended when
// nothing has changed there for a month.
bool ZR_HasRunEnded(const CZR_Path& folder);
bool ZR_IsRunFolderEmpty(const CZR_Path& folder);  // but for what holds it
