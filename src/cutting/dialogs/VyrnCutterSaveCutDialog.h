// Asks where a cut is saved in place of being sent. It writes nothing itself.
#pragma once

struct CutSession;

// Its jobs are built; they are split into tiles, each of which has a file. False: cancelled. Else the session has the
// path, the user has agreed to replace what is there, and the window that asked may end with "bSav".
bool ZR_AskWhereToSave(CutSession& session);
