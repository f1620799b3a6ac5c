// Folders that belong to one run of the program each: temporary files, working copies of pictures, and what would be
// recovered after a crash. Beside them lie those of other runs, also on other machines that share the user's home or
// documents. At each start, what ended runs have left is deleted, or offered for recovery.
#pragma once

#include "core/files/Path.h"

CZR_String ZR_GetRunName();                     // of this run's folders, and of no other run's
bool ZR_HoldRunFolder(const CZR_Path& folder);  // makes it, for this user only, and holds it until the program ends
// True if the run to which the folder belongs has ended. If that cannot be told, as for a run on another machine, it
// counts as ended when nothing has changed in the folder for a month.
bool ZR_HasRunEnded(const CZR_Path& folder);
bool ZR_IsRunFolderEmpty(const CZR_Path& folder);  // true: it has only the file that holds it
