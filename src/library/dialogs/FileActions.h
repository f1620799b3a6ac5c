// The commands for the files and folders of a library, with their questions and messages.
#pragma once

#include "core/Code.h"
#include "library/VyrnMyLibraryManager.h"

// These give the path to show afterwards. None: the user has cancelled, or it has failed. ZR_AddFiles gives the folder
// as soon as files were chosen; the user is told which of them are not in it.
std::optional<CZR_Path> ZR_AddFolder(const CZR_Path& parent);
std::optional<CZR_Path> ZR_AddFiles(CZR_VyrnMyLibraryManager& manager, const CZR_Path& folder);
std::optional<CZR_Path> ZR_DeleteFolder(CZR_VyrnMyLibraryManager& manager, const CZR_Path& folder);
std::optional<CZR_Path> ZR_Rename(CZR_VyrnMyLibraryManager& manager, const CZR_Path& path);

namespace EntryCommand {
inline constexpr Code kAddFavorite = "mFav"_code, kRemoveFavorite = "mFvX"_code, kEditTags = "mEtg"_code,
                      kInstructions = "mHlp"_code, kReveal = "mRvl"_code, kRename = "mRen"_code, kMove = "mMov"_code,
                      kDelete = "mDel"_code;
}
// Runs a command of an entry's menu. Favourites and Move act on all entries, the others on the first. True:
// the view must be refreshed.
bool ZR_RunEntryCommand(CZR_VyrnMyLibraryManager& manager, Code command, const Entries& entries);
// Moves entries that were dropped on a folder of the tree; at least one. True: the view must be refreshed.
bool ZR_MoveEntriesToFolder(CZR_VyrnMyLibraryManager& manager, const Entries& entries, const CZR_VyrnFileEntry& folder);
