// Projects are opened, closed and reverted, with the questions before a document goes. All is over when a function
// returns: no answer waits for a later one.
#pragma once

#include "core/files/Path.h"

class CZR_VyrnWorkspaceDialog;

// False: the user has cancelled, or the file cannot be read, which he was told; then nothing has changed.
bool ZR_OpenProject(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);
bool ZR_MergeProject(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);  // into the current document
// To what is in its file; without one it is empty then, which can be undone.
bool ZR_Revert(CZR_VyrnWorkspaceDialog& window);
enum class Reopened { No, InPart, Whole };  // in part: the file still has what was left out
// One that was rebuilt after a crash: it is unsaved, and that file is not its own.
Reopened ZR_OpenRecovered(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);

// Changed documents are asked for. False: the user wants to keep one open, or it could not be saved.
bool ZR_CloseDocument(CZR_VyrnWorkspaceDialog& window);
bool ZR_CloseAllDocuments(CZR_VyrnWorkspaceDialog& window);
