// Every file that reaches the main window is sorted by its kind: projects are opened, all else is imported.
#pragma once

#include "core/files/Path.h"

class CZR_VyrnWorkspaceDialog;

// False: nothing was opened or imported. The user was told why, unless he has cancelled.
bool ZR_OpenFile(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);
// Opens several files. Drawings that have a frame, such as the layers of one picture, keep their places in it.
void ZR_OpenTogether(CZR_VyrnWorkspaceDialog& window, const CZR_PathList& paths);
// Imports a file as a mere picture. ZR_OpenFile also gives a PNG a line to be cut around what it shows.
bool ZR_ImportImage(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);

void ZR_ShowOpenDialog(CZR_VyrnWorkspaceDialog& window);    // opens projects
void ZR_ShowImportDialog(CZR_VyrnWorkspaceDialog& window);  // projects become pages of the current document
void ZR_ShowImageDialog(CZR_VyrnWorkspaceDialog& window);
