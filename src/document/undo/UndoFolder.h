// The folders with the undo files of documents, which only this user can read. They stay when the program is killed.
#pragma once

#include <cstdint>

#include "core/files/Path.h"

inline constexpr std::string_view kRecoveryIndex = "autosave";  // a folder without this file cannot be recovered

CZR_Path ZR_GetUndoRoot();                         // has a folder for each run of the program
CZR_Path ZR_GetUndoFolder(std::int64_t document);  // the document's folder in that of this run
bool ZR_MakeUndoFolder(const CZR_Path& folder);
void ZR_DeleteUndoFolder(const CZR_Path& folder);  // and the folder of its run, if nothing else is in it

// True: documents of that run can still be recovered. Whoever wants to delete the folder with the pictures that were
// put into them (AppFolder::Assets) asks this first.
bool ZR_HasLeftDocuments(const CZR_String& run);
