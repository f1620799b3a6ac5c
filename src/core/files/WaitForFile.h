// Asks a path that the user has named whether it answers. On a server that has gone, or a drive that hangs, any access
// would wait for ever: the main thread opens such a path only after it has answered here.
#pragma once

#include "core/files/Path.h"

// True if the file or folder has answered, even if the answer is that there is none. If that takes long, a window opens
// in which the user can cancel.
bool ZR_WaitForFile(const CZR_Path& path);
bool ZR_WaitForFiles(const CZR_PathList& files);  // maybe thousands, with one Cancel for them all
// The same for work that can go on without the file: no window opens, and false comes soon.
bool ZR_AnswersAtOnce(const CZR_Path& path);

// False for a folder, and for a pipe or device, which might never end. Ask this before reading a file that
// the user has not chosen.
bool ZR_IsPlainFile(const CZR_Path& path);

// The system's reason why the file cannot be read, once it has answered; empty: it can.
CZR_String ZR_SayWhyUnreadable(const CZR_Path& file);

// True if the file has been deleted, and its disk is still there: its folder has other things in it. May take long.
bool ZR_HasGoneForGood(const CZR_Path& file);
