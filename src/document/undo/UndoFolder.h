// Where the undo files of a document lie, for this user only. They outlast the program when it is killed.
#pragma once

#include <cstdint>

#include "core/files/Path.h"

CZR_Path ZR_GetUndoRoot();                         // a folder for each run in it
CZR_Path ZR_GetUndoFolder(std::int64_t document);  // of this run
bool ZR_MakeUndoFolder(const CZR_Path& folder);
void ZR_DeleteUndoFolder(const CZR_Path& folder);  // and that of its run, when it was the last one in it

// Of a run with that name there are documents that can be recovered: they need its pictures.
bool ZR_HasLeftDocuments(const CZR_String& run);
