// The other windows of the library.
#pragma once

#include "library/VyrnMyLibraryManager.h"

class CZR_VyrnWorkspaceUI;

bool ZR_RunTagsDialog(CZR_VyrnMyLibraryManager& manager, CZR_VyrnFileEntry& entry);  // true: they have changed
void ZR_RunImportDialog(Design::Kind offered);                                       // shapes or patterns
void ZR_RunPatternsDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunCanvasDialog(CZR_VyrnWorkspaceUI& workspace);

void ZR_ShowInstructions(const CZR_VyrnFileEntry& entry);  // modeless, in place of those shown before
void ZR_CloseInstructions();
