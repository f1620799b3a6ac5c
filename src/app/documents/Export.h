// Writes the current page as a file of another format.
#pragma once

#include "formats/base/Formats.h"

class CZR_VyrnWorkspaceDialog;

// The format is that of the path's ending, and is written with its stored options. False: the user was told why.
bool ZR_ExportTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path, ExportAnswers answers = {},
                 bool byTiles = false);
void ZR_ShowExportDialog(CZR_VyrnWorkspaceDialog& window);       // asks for the file, then for its options
void ZR_ShowTilesExportDialog(CZR_VyrnWorkspaceDialog& window);  // the same, with a file for each tile
