// Opens the library's smaller windows.
#pragma once

#include "library/VyrnMyLibraryManager.h"

class CZR_VyrnWorkspaceUI;

bool ZR_RunTagsDialog(CZR_VyrnMyLibraryManager& manager, CZR_VyrnFileEntry& entry);  // true: the tags have changed
void ZR_RunImportDialog(Design::Kind offered);                                       // `offered`: shapes or patterns
void ZR_RunPatternsDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunCanvasDialog(CZR_VyrnWorkspaceUI& workspace);  // chooses a mat template, which is shown below the page

void ZR_ShowInstructions(const CZR_VyrnFileEntry& entry);  // in a window beside the others; it replaces the last one
void ZR_CloseInstructions();
