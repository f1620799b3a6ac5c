// The current page goes out in another format.
#pragma once

#include "formats/base/Formats.h"

class CZR_VyrnWorkspaceDialog;

// By its ending, with the stored options. False: the user was told.
bool ZR_ExportTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path, ExportAnswers answers = {},
                 bool byTiles = false);
void ZR_ShowExportDialog(CZR_VyrnWorkspaceDialog& window);       // asks for the file, then for its options
void ZR_ShowTilesExportDialog(CZR_VyrnWorkspaceDialog& window);  // a file for each tile
