// Opens, closes and reverts projects, with the questions before a document goes. When a function returns,
// all is done and answered.
#pragma once

#include "core/files/Path.h"

class CZR_VyrnWorkspaceDialog;

// False: the user has cancelled, or was told why the file cannot be read; nothing has changed then.
bool ZR_OpenProject(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);
bool ZR_MergeProject(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);  // adds its pages to the current document
// Back to what is in the document's file. A document without a file becomes empty, which can be undone.
bool ZR_Revert(CZR_VyrnWorkspaceDialog& window);
enum class Reopened { No, InPart, Whole };  // InPart: some of it could not be read, and is left in the file
// Opens a document that was rebuilt after a crash. It counts as unsaved, and the rebuilt file is not its own.
Reopened ZR_OpenRecovered(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);

// Closes the current document, once the user was asked about its changes. False: he keeps it open,
// or it could not be saved.
bool ZR_CloseDocument(CZR_VyrnWorkspaceDialog& window);
bool ZR_CloseAllDocuments(CZR_VyrnWorkspaceDialog& window);
