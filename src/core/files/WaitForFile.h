// The door to all paths that the user has named. On a server that has gone, or a drive that hangs, whoever touches them
// waits for ever: the main thread does so only once they have answered here.
#pragma once

#include "core/files/Path.h"

// Whether the file or folder has answered, be it with "there is none". When that takes long, a window opens in which
// the user can cancel.
bool ZR_WaitForFile(const CZR_Path& path);
bool ZR_WaitForFiles(const CZR_PathList& files);  // maybe thousands, with one Cancel for them all
// The same for what goes on without it: nothing is shown, and the answer no comes soon.
bool ZR_AnswersAtOnce(const CZR_Path& path);

// No folder, and no pipe or device, which might never end. Whoever reads what nobody has asked for looks here first.
bool ZR_IsPlainFile(const CZR_Path& path);

// The system's reason why the file cannot be read, once it has answered; empty: it can.
CZR_String ZR_SayWhyUnreadable(const CZR_Path& file);

// It is there no more, though the disk that it was on is: its folder still has other things in it. May take long.
bool ZR_HasGoneForGood(const CZR_Path& file);
