// Asks where a cut is saved in place of being sent. It writes nothing itself.
#pragma once

struct CutSession;

// The session's jobs are built, and get a file each; so do their tiles. False: cancelled. True: the session has the
// path, the user has agreed to replace existing files, and the caller's window may end with CutAnswer::kSave.
bool ZR_AskWhereToSave(CutSession& session);
