// What the user does to the files and folders of a library, with the questions and messages that go with it.
#pragma once

#include "core/Code.h"
#include "library/VyrnMyLibraryManager.h"

// Each gives what is worth showing afterwards. None: nothing has changed.
std::optional<CZR_Path> ZR_AddFolder(const CZR_Path& parent);
std::optional<CZR_Path> ZR_AddFiles(CZR_VyrnMyLibraryManager& manager, const CZR_Path& folder);
std::optional<CZR_Path> ZR_DeleteFolder(CZR_VyrnMyLibraryManager& manager, const CZR_Path& folder);
std::optional<CZR_Path> ZR_Rename(CZR_VyrnMyLibraryManager& manager, const CZR_Path& path);

// Of an entry's menu. Favourites and Move concern all entries, the others the first. True: what is shown has changed.
bool ZR_RunEntryCommand(CZR_VyrnMyLibraryManager& manager, Code command, const Entries& entries);
// Of at least one entry that has fallen on a folder of the tree. True: what is shown has changed.
bool ZR_MoveEntriesToFolder(CZR_VyrnMyLibraryManager& manager, const Entries& entries, const CZR_VyrnFileEntry& folder);
