// Where the undo files of a document lie, for this user only. They outlast the program when it is killed.
#pragma once

#include <cstdint>

#include "core/files/Path.h"

CZR_Path ZR_GetUndoRoot();                           // a folder for each process in it
CZR_Path ZR_GetUndoFolder(std::int64_t document);    // of this process
bool ZR_IsUndoFolderInUse(const CZR_Path& process);  // that process still runs
bool ZR_MakeUndoFolder(const CZR_Path& folder);
void ZR_DeleteUndoFolder(const CZR_Path& folder);  // and that of its process, when it was the last one in it

// An ended run with that number has left documents that can be recovered: they need its pictures.
bool ZR_HasLeftDocuments(long process);
